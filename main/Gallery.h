#pragma once

#include "platform/core/Geometry.h"

#include <filesystem>
#include <optional>
#include <span>
#include <string>

namespace platform {
class Engine;
}

/// Saves a picture of each sample in `folder`. `names` are samples or folders of samples; empty for all. With
/// `laterScreen`, the screen changes to this size before each picture is taken.
void TakeGallery(platform::Engine& engine, const std::filesystem::path& folder, std::span<const std::string> names,
                 std::optional<platform::Vec2> laterScreen = {});

/// Compares the pictures in two folders. Prints the names of those that differ, and saves them side by side in a third
/// folder. Returns whether all are equal.
bool CompareGalleries(const std::filesystem::path& before, const std::filesystem::path& after);
