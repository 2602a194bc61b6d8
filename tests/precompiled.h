// The same for tests.
#pragma once

#include "engine/precompiled.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
