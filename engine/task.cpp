#include "engine/task.h"

#include "engine/log.h"
#include "engine/time.h"

namespace Engine {

static Link waitingForFrame;
static Link waitingForFrameEnd;
static Link droppedFlows;      // the last one is destroyed first
static Link abandonedSources;  // dropped in the next sweep, unless completed before
static Link ownerlessFlows;

// Never destroyed, because static values elsewhere may end later.
static auto& unneeded = *new std::vector<std::shared_ptr<const void>>;

// --- lists and owners

void Link::Add(Link& last) {
  last.Leave();
  last.previous = previous;
  last.next = this;
  previous->next = &last;
  previous = &last;
}

void Link::TakeAll(Link& other) {
  if (other.IsAlone()) return;
  other.Add(*this);  // at its end, which is also its start
  other.Leave();
}

void Link::Leave() {
  previous->next = next;
  next->previous = previous;
  previous = next = this;
}

static void EndEach(Link& list) {
  while (!list.IsAlone()) {
    auto& first = static_cast<Owned&>(list.First());
    first.Leave();
    first.End();
  }
}

void Owner::EndOwned() {
  ended = true;
  EndEach(owned);
}

// --- tasks

TaskState::~TaskState() {
  if (error && !seen)
    Log::Guarded(fmt::format("{}:{}: a flow that nobody awaited", place.file_name(), place.line()),
                 [&] { std::rethrow_exception(error); });
}

void TaskState::End() {
  if (status != Running) return;
  if (flow)
    flow->Drop();
  else
    abandonedSources.Add(*this);
}

void TaskState::Drop() {
  Leave();
  status = Dropped;
  while (!waiting.IsAlone()) static_cast<Flow&>(waiting.First()).Drop();
}

void TaskState::Complete() {
  Leave();
  if (status == Running) status = Done;
  Link now;
  now.TakeAll(waiting);
  while (!now.IsAlone()) static_cast<Flow&>(now.First()).GoOn();
}

void TaskState::Await(Flow& flow) {
  if (status == Dropped)
    flow.Drop();
  else
    flow.WaitIn(waiting);
}

void TaskState::CheckResult() {
  if (status == Done) return;
  if (status != Failed) throw std::logic_error("the task has no result yet");
  seen = true;
  std::rethrow_exception(error);
}

std::shared_ptr<void> EndWithLastCopy(std::shared_ptr<TaskState> state) {
  return {nullptr, [state = std::move(state)](void*) { state->End(); }};
}

Task<> All(std::vector<Task<>> tasks) {
  for (auto& task : tasks) co_await task;
}

// --- running flows

Flow::Flow(std::shared_ptr<TaskState> theState) : state(std::move(theState)) {
  state->flow = this;
  ownerlessFlows.Add(*state);
}

Flow::~Flow() {
  if (state) {
    state->flow = nullptr;
    state->Drop();
  }
}

void Flow::Keep(std::shared_ptr<const void> theService) {
  if (!theService) throw std::logic_error("a service can't start a flow in its constructor");
  service = std::move(theService);
}

void Flow::EndWith(const Owner& component) {
  component.Own(*state);
  if (component.Ended()) Drop();
}

void Flow::WaitIn(Link& list) {
  if (!dropped) list.Add(*this);
}

void Flow::GoOn() {
  Leave();
  frame.resume();
}

void Flow::Drop() {
  if (dropped) return;
  dropped = true;
  droppedFlows.Add(*this);
}

void Flow::unhandled_exception() {
  state->error = std::current_exception();
  state->status = TaskState::Failed;
}

void Flow::Finish() {
  auto finished = std::move(state);
  auto kept = std::move(service);
  finished->flow = nullptr;
  frame.destroy();
  finished->Complete();
  if (kept.use_count() == 1) Flows::FreeInSweep(std::move(kept));
}

// --- waits

bool Pause::IsOver() {
  try {
    return !isOver || isOver();
  } catch (...) {
    error = std::current_exception();
    return true;
  }
}

void Pause::Start(Flow& flow) {
  flow.pause = this;
  flow.WaitIn(list);
}

Pause NextFrame() { return {waitingForFrame}; }

Pause EndOfFrame() { return {waitingForFrameEnd}; }

Pause Seconds(float seconds) {
  return {waitingForFrame, [end = Time::Now() + seconds] { return Time::Now() >= end; }};
}

Pause RealSeconds(double seconds) {
  return {waitingForFrame, [end = Time::UnscaledNow() + seconds] { return Time::UnscaledNow() >= end; }};
}

Pause Until(std::function<bool()> condition) {
  Pause pause(waitingForFrame, std::move(condition));
  pause.ready = pause.IsOver();
  return pause;
}

// --- the main loop

namespace Flows {

static void GoOn(Link& list) {
  Link now;
  now.TakeAll(list);
  while (!now.IsAlone()) {
    auto& flow = static_cast<Flow&>(now.First());
    flow.Leave();
    if (!flow.pause->IsOver())
      flow.WaitIn(list);
    else if (!flow.IsDropped())
      flow.GoOn();
  }
}

void Frame() { GoOn(waitingForFrame); }

void EndFrame() { GoOn(waitingForFrameEnd); }

void Sweep() {
  for (;;) {
    if (!droppedFlows.IsAlone()) {
      static_cast<Flow&>(droppedFlows.Last()).frame.destroy();
    } else if (!abandonedSources.IsAlone()) {
      static_cast<TaskState&>(abandonedSources.First()).Drop();
    } else if (!unneeded.empty()) {
      auto last = std::move(unneeded.back());
      unneeded.pop_back();
    } else {
      return;
    }
  }
}

void FreeInSweep(std::shared_ptr<const void> thing) { unneeded.push_back(std::move(thing)); }

void EndAll() {
  EndEach(ownerlessFlows);
  Sweep();
}

}  // namespace Flows
}  // namespace Engine
