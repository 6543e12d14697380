#pragma once

#include "social/profile/PlayerProfilePic.h"

namespace client {

/// A player in a ranking: picture, name and score.
class PlayerProfileWidget : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Shows a player. Without a profile, shows the name and picture for an unknown player.
    void Render(std::optional<PlayerProfile> profile, std::int64_t playerScore, bool isMe, bool showSuffix,
                const std::string& leaderboardName = {});
    std::function<void(const PlayerProfile&)> ClickHandler;

private:
    void OnClick();

    platform::Ref<platform::Text> ScreenName, PlayerScore;
    platform::Ref<PlayerProfilePic> ProfilePic;
    platform::Ref<ExperienceBar> xpBar;
    std::optional<PlayerProfile> shownProfile;
};

/// Returns the current player's score in a ranking. Returns none for rankings whose scores only the service knows.
std::optional<std::int64_t> GetMyScore(const std::string& leaderboardName);

} // namespace client
