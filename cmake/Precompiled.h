// Headers that nearly every source file uses. Do not add headers that define inline variables: tools that do not link
// the game would fail to build.
#pragma once

#include <algorithm>
#include <any>
#include <array>
#include <atomic>
#include <bit>
#include <charconv>
#include <chrono>
#include <cmath>
#include <concepts>
#include <condition_variable>
#include <coroutine>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <deque>
#include <exception>
#include <expected>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iostream>
#include <iterator>
#include <limits>
#include <list>
#include <map>
#include <memory>
#include <mutex>
#include <numbers>
#include <numeric>
#include <optional>
#include <random>
#include <ranges>
#include <set>
#include <source_location>
#include <span>
#include <sstream>
#include <stdexcept>
#include <string>
#include <string_view>
#include <thread>
#include <tuple>
#include <type_traits>
#include <typeindex>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <variant>
#include <vector>

#include <boost/json.hpp>
#include <fmt/chrono.h>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <google/protobuf/util/json_util.h>
#include <gtest/gtest.h>
#include <pugixml.hpp>
#include <spdlog/spdlog.h>

#include "protocol/AllMessages.h"

#ifndef APART // with -DAPART, the build fails in files that use these headers without including them
#include "analytics/Stats.h"
#include "content/EntityTemplateManager.h"
#include "platform/core/Log.h"
#include "platform/core/Task.h"
#include "platform/core/TaskLock.h"
#include "platform/core/Time.h"
#include "platform/devices/DeviceBridge.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"
#include "state/LivePlayer.h"
#include "ui/BaseDialog.h"
#include "ui/Features.h"
#include "ui/UIManager.h"
#endif
