#include "social/profile/Profiles.h"

#include "social/profile/PlayerProfilePic.h"

namespace client {

void RegisterProfiles(Features& features) { features.Widget<PlayerProfilePic>(); }

} // namespace client
