#pragma once

#include "content/compiler/ContentCompiler.h"

namespace client {

/// Compiles a developer's content sources when the game starts, without a build. Pass the result to
/// EntityTemplateManager::InitFromContentLibrary. The result is cached in the folder of the sources, and is compiled
/// again when a source file is newer than the cache.
std::expected<game::ContentSet, std::string> LoadCachedEditorContent(const std::filesystem::path& sources,
                                                                     const std::filesystem::path& ids,
                                                                     bool ignoreEditorCache = false);

} // namespace client
