#pragma once

#include "content/compiler/ContentCompiler.h"

namespace client {

/// Compiles a developer's content sources without a build, for EntityTemplateManager::InitFromContentLibrary. The
/// result is cached in the folder of the sources, until a file there is newer.
std::expected<game::ContentSet, std::string> LoadCachedEditorContent(const std::filesystem::path& sources,
                                                                     const std::filesystem::path& ids,
                                                                     bool ignoreEditorCache = false);

} // namespace client
