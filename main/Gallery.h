#pragma once

#include <filesystem>
#include <span>
#include <string>

namespace platform {
class Engine;
}

/// A picture of each sample, half as wide as the screen. The names are those of samples or of their folders; none are
/// all. Throws for a name that is not known.
void TakeGallery(platform::Engine& engine, const std::filesystem::path& folder, std::span<const std::string> names);

/// Names the pictures that differ, and puts both beside each other into a third folder. Whether there are none.
bool CompareGalleries(const std::filesystem::path& before, const std::filesystem::path& after);
