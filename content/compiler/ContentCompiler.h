#pragma once

#include "content/compiler/ContentSources.h"
#include "platform/core/Time.h"

#include "protocol/entity_template.pb.h"

namespace client {

/// Compiles sources to complete records. Each inherits the fields of its parent that it does not set itself. An error
/// names the file and the record.
std::expected<game::ContentSet, std::string> CompileContent(std::vector<ContentSource> sources, platform::Time builtOn);

/// Returns the container that the game loads.
std::string PackContent(const game::ContentSet& set);

/// Returns the given version with a hash of the bytes as its last number. The same content has the same version
/// wherever it is built, and changed content has another.
std::string VersionOf(std::string_view baseVersion, std::string_view bytes);
/// Returns the version of records, whenever they were compiled.
std::string VersionOf(std::string_view baseVersion, game::ContentSet set);
/// Returns a hash of the schema of the records.
std::string HashSchema();

} // namespace client
