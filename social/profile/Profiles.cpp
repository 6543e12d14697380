#include "social/profile/Profiles.h"

#include "social/profile/PlayerCard.h"
#include "social/profile/PlayerProfilePic.h"

namespace client {

void RegisterProfiles(Features& features) {
    features.Widget<ExperienceBar>();
    features.Widget<PlayerLevelTooltip>();
    features.Widget<PlayerProfilePic>();
    features.Layout<PlayerProfileDialog>("UI/Dialogs/PlayerStats/PlayerProfileDialog");
    features.Layout<PlayerStatsDialog>("UI/Dialogs/PlayerStats/PlayerStats");
    features.Layout<PlayerVsStatsDialog>("UI/Dialogs/PlayerStats/PlayerVsStatsDialog");
    PlayerProfilePic::ShowCard = [](const PlayerProfile& profile) { WrapErrors(PlayerCard::Display(profile)); };
}

} // namespace client
