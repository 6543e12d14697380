// What the tests of the economy's screens share.
#pragma once

#include "app/ViewEventBus.h"
#include "content/TestTemplates.h"
#include "game/GameTest.h"
#include "platform/scene/Assets.h"
#include "simulation/CommandRunner.h"
#include "ui/Features.h"

namespace client {

using EconomyTest = RunningGameTest;

} // namespace client
