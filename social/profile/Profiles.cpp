#include "social/profile/Profiles.h"

#include "social/profile/PlayerProfilePic.h"

namespace client {

void RegisterProfiles(Features& features) {
    features.Widget<ExperienceBar>();
    features.Widget<PlayerLevelTooltip>();
    features.Widget<PlayerProfilePic>();
}

} // namespace client
