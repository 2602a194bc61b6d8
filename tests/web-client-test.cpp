// The client of the game's own server, against a real one on this machine that answers as tests want it.
#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <mutex>
#include <thread>

#include "commons/Runtime/Leaderboards/leaderboards.h"
#include "commons/Runtime/WebClient/synced-time.h"
#include "engine/application.h"
#include "tests/errors.h"
#include "tests/make.h"
#include "tests/playing.h"

namespace Talvero::Commons {
namespace {

using namespace std::chrono_literals;
using testing::HasSubstr;

// Answers one request after the other with what stands in `answer`, and remembers what it was asked.
class LocalServer {
 public:
  LocalServer() {
    sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof address;
    bind(door, reinterpret_cast<sockaddr*>(&address), size);
    listen(door, 8);
    getsockname(door, reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
    thread = std::thread([this] { Serve(); });
  }
  ~LocalServer() {
    shutdown(door, SHUT_RDWR);
    thread.join();
    close(door);
  }

  void Answer(std::string text, std::chrono::milliseconds wait = 0ms) {
    const std::lock_guard guard(lock);
    answer = std::move(text);
    delay = wait;
  }
  void Answer(int status, std::string_view reason, std::string_view body) {
    Answer(fmt::format("HTTP/1.1 {} {}\r\nContent-Length: {}\r\nConnection: close\r\n\r\n{}", status, reason,
                       body.size(), body));
  }
  std::string Asked() {  // since the last time
    const std::lock_guard guard(lock);
    return std::exchange(asked, "");
  }
  int port = 0;

 private:
  void Serve() {
    for (int visitor; (visitor = accept(door, nullptr, nullptr)) >= 0; close(visitor)) {
      std::string request;
      char buffer[4096];
      while (!IsWhole(request)) {
        const ssize_t count = recv(visitor, buffer, sizeof buffer, 0);
        if (count <= 0) break;
        request.append(buffer, count);
      }
      std::unique_lock guard(lock);
      asked += request;
      const std::string text = answer;
      const auto wait = delay;
      guard.unlock();
      std::this_thread::sleep_for(wait);
      for (size_t sent = 0; sent < text.size();) {
        const ssize_t count = send(visitor, text.data() + sent, text.size() - sent, MSG_NOSIGNAL);
        if (count <= 0) break;
        sent += count;
      }
    }
  }
  static bool IsWhole(const std::string& request) {
    const size_t end = request.find("\r\n\r\n"), length = request.find("Content-Length: ");
    if (end == std::string::npos) return false;
    return length == std::string::npos || request.size() >= end + 4 + std::stoul(request.substr(length + 16));
  }

  const int door = socket(AF_INET, SOCK_STREAM, 0);
  std::mutex lock;
  std::string answer, asked;
  std::chrono::milliseconds delay{};
  std::thread thread;
};

struct Reports final : virtual Service, ICrashReportKeySetter, IExceptionLogger {
  void SetKey(std::string_view key, std::string_view value) override { keys[std::string(key)] = value; }
  void LogException(std::string_view what) override { errors.emplace_back(what); }
  std::map<std::string, std::string> keys;
  std::vector<std::string> errors;
};

struct SignedIn final : virtual Service, IAuthTokenProvider {
  Task<std::string> GetTokenAsync() override { co_return token; }
  std::string token = "pass";
};

struct WebClientTest : testing::Test {
  WebClientTest() {
    server.Answer(200, "OK", "7");
    settings->prototol = "http";
    settings->baseUrl = fmt::format("127.0.0.1:{}/api/", server.port);
  }
  template <class T>
  static T Wait(const Task<T>& task) {
    while (!task.IsDone()) {
      Application::Frame();
      std::this_thread::sleep_for(1ms);
    }
    return task.Result();
  }

  LocalServer server;
  const std::shared_ptr<ServerSettings> settings = std::make_shared<ServerSettings>();
  const std::shared_ptr<Reports> reports = std::make_shared<Reports>();
  const std::shared_ptr<SignedIn> player = std::make_shared<SignedIn>();
  const std::shared_ptr<ConfiguredJsonSerializer> serializer = std::make_shared<ConfiguredJsonSerializer>();
  const std::shared_ptr<ServerSettingsProvider> provider =
      std::make_shared<ServerSettingsProvider>(settings, serializer);
  const std::shared_ptr<WebClient> client = Make<WebClient>(reports, player, serializer, provider);
};

TEST_F(WebClientTest, AsksWithTheTokenAndReadsTheAnswer) {
  EXPECT_EQ(Wait(client->GetAsync<int>("1/number")).Value(), 7);
  const std::string asked = server.Asked();
  EXPECT_THAT(asked, HasSubstr("GET /api/1/number HTTP/1.1"));
  EXPECT_THAT(asked, HasSubstr("Authorization: Bearer pass"));
  EXPECT_TRUE(Wait(client->PostAsync("1/numbers", std::vector{1, 2})).IsOk());
  const std::string posted = server.Asked();
  EXPECT_THAT(posted, HasSubstr("Content-Type: application/json; charset=utf-8"));
  EXPECT_TRUE(posted.ends_with("[1,2]")) << posted;
}

TEST_F(WebClientTest, EveryFailureIsAResult) {
  const auto get = [&] { return Wait(client->GetWithTimeoutAsync<int>("1/number", 0.3f)).ErrorMessage(); };
  server.Answer(404, "Not Found", "7");
  EXPECT_EQ(get(), "Not Found");
  server.Answer(200, "OK", "seven");
  EXPECT_NE(get(), "") << "no JSON";
  server.Answer(200, "OK", R"({"number": 7})");
  EXPECT_NE(get(), "") << "something else";
  server.Answer("");
  EXPECT_NE(get(), "") << "it hangs up";
  server.Answer("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\n7");
  EXPECT_NE(get(), "") << "it hangs up halfway";
  server.Answer(200, "OK", std::string(5 << 20, ' '));
  EXPECT_NE(get(), "") << "huge";
  server.Answer("HTTP/1.1 200 OK\r\nContent-Length: 1\r\n\r\n7", 700ms);
  EXPECT_THAT(get(), HasSubstr("imeout")) << "late";
  server.Answer(200, "OK", "7");
  EXPECT_EQ(Wait(client->GetAsync<int>("1/number")).Value(), 7) << "and then all is well again";

  server.Asked();
  player->token = "";
  EXPECT_THAT(get(), HasSubstr("no auth token"));
  player->token = "pass";
  settings->baseUrl = "example.org";
  EXPECT_THAT(get(), HasSubstr("only sent over https"));
  settings->baseUrl = "";
  EXPECT_NE(get(), "");
  EXPECT_FALSE(Wait(client->DeleteAsync("1")).IsOk());
  EXPECT_EQ(server.Asked(), "");
}

TEST_F(WebClientTest, TheMakersHearOfTheServersFaults) {
  server.Answer(401, "Unauthorized", "");
  Wait(client->GetAsync<int>("1/leaderboards/single/abc"));
  EXPECT_EQ(reports->keys["api_version"], "1");
  EXPECT_EQ(reports->keys["param_0"], "leaderboards");
  EXPECT_EQ(reports->keys["param_2"], "abc");
  EXPECT_THAT(reports->keys["request_url"], testing::EndsWith("/api/1/leaderboards/single/abc"));
  server.Answer(500, "Internal Server Error", "");
  EXPECT_EQ(Wait(client->PostAsync("1", std::string(2000, 'x'))).ErrorMessage(), "Internal Server Error");
  EXPECT_EQ(reports->keys["request_content"].size(), 985);
  EXPECT_THAT(reports->errors, testing::ElementsAre("Unauthorized player", "Got Internal Server Error"));
}

TEST_F(WebClientTest, TheServersTimeCountsOnceItIsSensible) {
  const auto clock = Make<SyncedDateTimeProvider>(std::make_shared<SystemDateTimeProvider>());
  const auto time = Make<SyncedTimeInitializer>(client, clock, provider);
  struct : ITimeSyncListener {
    void OnTimeSynced() override { ++count; }
    int count = 0;
  } listener;
  for (int i = 0; i < 2; ++i) time->RegisterListener(listener);
  const auto sync = [&](std::string_view answer) {
    server.Answer(200, "OK", answer);
    const Task<> syncing = time->TrySyncAsync();
    while (!syncing.IsDone()) Application::Frame();
    return clock->Synced();
  };
  EXPECT_FALSE(sync("0.5"));
  EXPECT_EQ(TakeErrors(), 1);
  EXPECT_FALSE(sync("noon"));
  EXPECT_TRUE(sync("1893456000.5"));
  EXPECT_EQ(CalendarDay(clock->UtcNow()).year(), std::chrono::year(2030));
  EXPECT_TRUE(sync("5"));
  EXPECT_EQ(listener.count, 1);
}

TEST_F(WebClientTest, LeaderboardsAreReadAndWritten) {
  const auto boards = Make<LeaderboardsClient>(client, provider);
  server.Answer(200, "OK", R"({"Leaderboards":{"a b":[{"PlayerId":"me","Score":3}],"d_week":[]}})");
  EXPECT_EQ(Wait(boards->GetLeaderboardAsync("a b")).value().at(0).Score, 3);
  EXPECT_THAT(server.Asked(), HasSubstr("GET /api/1/leaderboards/single/a%20b "));
  EXPECT_FALSE(Wait(boards->GetLeaderboardAsync("other")));
  server.Asked();
  EXPECT_EQ(Wait(boards->BatchGetLeaderboardsAsync({"a", "b&c"})).size(), 2);
  EXPECT_THAT(server.Asked(), HasSubstr("GET /api/1/leaderboards/?ids=a&ids=b%26c "));
  EXPECT_EQ(Wait(boards->SubmitScores({{"a", 120}, {"b", 0}})).count("week"), 1);
  EXPECT_THAT(server.Asked(), HasSubstr(R"({"Scores":[{"LeaderboardId":"a","Score":120},{"LeaderboardId":"b"}]})"));
  EXPECT_TRUE(Wait(boards->SubmitScores({})).empty());
  EXPECT_EQ(server.Asked(), "");
  EXPECT_TRUE(Wait(boards->CollectRewardsAsync("a")));
  EXPECT_THAT(server.Asked(), HasSubstr("DELETE /api/1/leaderboards/a "));
  server.Answer(503, "Busy", "");
  EXPECT_FALSE(Wait(boards->CollectRewardsAsync("a")));
  EXPECT_TRUE(Wait(boards->BatchGetLeaderboardsAsync({"a"})).empty());
}

// --- signing in

struct Guests final : virtual Service, ICloudAuth {
  std::optional<CloudUser> CurrentUser() const override { return user; }
  Event<>& StateChanged() override { return changed; }
  Task<CloudUser> SignInAnonymouslyAsync() override {
    if (fails) throw std::runtime_error("no network");
    Set(CloudUser{"guest", ""});
    co_return *user;
  }
  Task<std::string> GetIdTokenAsync(bool fresh) override { co_return fresh ? "fresh" : "old"; }
  void SignOut() override { Set(std::nullopt); }
  void Set(std::optional<CloudUser> wanted) {
    user = std::move(wanted);
    changed.Raise();
  }
  std::optional<CloudUser> user;
  Event<> changed;
  bool fails = true;
};

struct Greeting final : virtual Service, IPostLoginCallback {
  Task<> LoginSucceededAsync() override {
    ++count;
    co_return;
  }
  int count = 0;
};

TEST(SigningIn, GivesATokenAndGreetsOnceEachTime) {
  const auto guests = std::make_shared<Guests>();
  const auto greeting = std::make_shared<Greeting>();
  const auto tokens = std::make_shared<AuthTokenProvider>();
  const auto signIn = Make<CloudAuthController>(guests, greeting, tokens);
  EXPECT_EQ(tokens->GetTokenAsync().Result(), "");
  signIn->Authenticate();
  EXPECT_EQ(TakeErrors(), 1);
  EXPECT_EQ(signIn->GetUserId(), "");
  guests->fails = false;
  signIn->Authenticate();
  guests->changed.Raise();
  EXPECT_EQ(signIn->GetUserId(), "guest");
  EXPECT_EQ(tokens->GetTokenAsync().Result(), "fresh");
  EXPECT_EQ(signIn->GetToken().Result(), "old");
  EXPECT_EQ(greeting->count, 1);
  signIn->SignOut();
  EXPECT_EQ(signIn->GetToken().Result(), "");
  signIn->Authenticate();
  EXPECT_EQ(greeting->count, 2);
}

}  // namespace
}  // namespace Talvero::Commons
