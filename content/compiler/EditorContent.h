#pragma once

#include "content/compiler/ContentCompiler.h"

namespace client {

/// Compiles the content from its source files. If no source has changed since the last call, loads the stored result.
std::expected<game::ContentSet, std::string> LoadCachedEditorContent(const std::filesystem::path& sources,
                                                                     const std::filesystem::path& ids,
                                                                     bool ignoreEditorCache = false);

} // namespace client
