#pragma once

#include "platform/core/Geometry.h"

#include <filesystem>
#include <optional>
#include <span>
#include <string>

namespace platform {
class Engine;
}

/// Saves a picture of each sample as a PNG file in `folder`. `names` selects samples or folders of samples; empty for
/// all. With `laterScreen`, each sample opens at the current screen size, and the screen changes to this size before
/// the picture is taken.
void TakeGallery(platform::Engine& engine, const std::filesystem::path& folder, std::span<const std::string> names,
                 std::optional<platform::Vec2> laterScreen = {});

/// Compares the pictures in two folders. Prints the names of those that have changed or exist in only one of the
/// folders, and saves the changed ones side by side in a third folder. Returns whether all are equal.
bool CompareGalleries(const std::filesystem::path& before, const std::filesystem::path& after);
