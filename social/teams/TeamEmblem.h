#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Description.h"

namespace client {

class PlayerProfile;

/// The emblem of a team, for instance of a player's. Without a team it is hidden, or shows the layout's default icon.
class TeamEmblem : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void LoadEmblem(std::int64_t guildId, std::string emblem, bool displayEvenIfNotInATeam = false);
    void LoadEmblem(const PlayerProfile& profile, bool displayEvenIfNotInATeam = false);
    /// Shows an emblem by its name, whether or not a team has it.
    void ShowEmblem(const std::string& emblem);

private:
    platform::Ref<platform::Node> TeamIconHolder, TeamDefaultIcon, loadedTeamIcon;
};

} // namespace client
