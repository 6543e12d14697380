#include "social/teams/TeamEmblem.h"

#include "app/ServiceLocator.h"
#include "services/social/PlayerProfile.h"
#include "social/teams/GameTeamManager.h"
#include "ui/PlayerIcons.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void TeamEmblem::Describe(platform::Description& d) {
    d.Bind<&TeamEmblem::TeamIconHolder>();
    d.Optional<&TeamEmblem::TeamDefaultIcon>();
}

void TeamEmblem::LoadEmblem(std::int64_t guildId, std::string emblem, bool displayEvenIfNotInATeam) {
    const bool areTeamsAvailable = GameTeamManager::IsAvailable();
    const Team* myTeam = areTeamsAvailable ? ServiceLocator::Teams->MyTeam() : nullptr;
    if (myTeam && myTeam->TeamId == guildId)
        emblem = myTeam->Emblem; // the emblem in the player's profile may be outdated
    ShowEmblem(areTeamsAvailable && guildId > 0 ? emblem : "");
    node->SetActive(loadedTeamIcon || (areTeamsAvailable && displayEvenIfNotInATeam));
}

void TeamEmblem::ShowEmblem(const std::string& emblem) {
    if (loadedTeamIcon) platform::Destroy(loadedTeamIcon);
    loadedTeamIcon = emblem.empty() ? nullptr : client::LoadEmblem(emblem, *TeamIconHolder);
    SafeSetActive(TeamDefaultIcon, !loadedTeamIcon);
}

void TeamEmblem::LoadEmblem(const PlayerProfile& profile, bool displayEvenIfNotInATeam) {
    LoadEmblem(profile.GuildId, profile.GuildEmblem, displayEvenIfNotInATeam);
}

} // namespace client
