#pragma once

#include "content/compiler/ContentSources.h"
#include "platform/core/Time.h"

#include "protocol/entity_template.pb.h"

namespace client {

/// Makes complete records of the sources: each takes over what its parent says and itself does not. An error names the
/// file and the record.
std::expected<game::ContentSet, std::string> CompileContent(std::vector<ContentSource> sources, platform::Time builtOn);

/// The container that the game loads.
std::string PackContent(const game::ContentSet& set);

} // namespace client
