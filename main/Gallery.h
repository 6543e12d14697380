#pragma once

#include "platform/core/Geometry.h"

#include <filesystem>
#include <optional>
#include <span>
#include <string>

namespace platform {
class Engine;
}

/// A picture of each sample, half as wide as the screen. The names are those of samples or of their folders; none are
/// all. Each gets the later screen while it is open. Throws for a name that is not known.
void TakeGallery(platform::Engine& engine, const std::filesystem::path& folder, std::span<const std::string> names,
                 std::optional<platform::Vec2> laterScreen = {});

/// Names the pictures that differ, and puts both beside each other into a third folder. Whether there are none.
bool CompareGalleries(const std::filesystem::path& before, const std::filesystem::path& after);
