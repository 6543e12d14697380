#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Description.h"

namespace client {

class PlayerProfile;

/// The emblem of a team, of a player's for example. Whoever has none shows nothing, or the plain icon of the layout.
class TeamEmblem : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void LoadEmblem(std::int64_t guildId, std::string emblem, bool displayEvenIfNotInATeam = false);
    void LoadEmblem(const PlayerProfile& profile, bool displayEvenIfNotInATeam = false);
    /// One that no team needs to have.
    void ShowEmblem(const std::string& emblem);

private:
    platform::Ref<platform::Node> TeamIconHolder, TeamDefaultIcon, loadedTeamIcon;
};

} // namespace client
