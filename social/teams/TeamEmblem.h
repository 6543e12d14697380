#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Description.h"

namespace client {

class PlayerProfile;

class TeamEmblem : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void LoadEmblem(std::int64_t guildId, std::string emblem, bool displayEvenIfNotInATeam = false);
    void LoadEmblem(const PlayerProfile& profile, bool displayEvenIfNotInATeam = false);
    /// Shows the emblem with this name. An empty name shows the default emblem.
    void ShowEmblem(const std::string& emblem);

private:
    platform::Ref<platform::Node> TeamIconHolder, TeamDefaultIcon, loadedTeamIcon;
};

} // namespace client
