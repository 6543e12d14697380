#pragma once

#include "social/profile/PlayerProfilePic.h"

namespace client {

/// A player in a ranking: picture, name and score. The current player's score is the one on this device, since that of
/// the ranking may be some minutes old.
class PlayerProfileWidget : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Shows an unknown player if there is no profile.
    void Render(std::optional<PlayerProfile> profile, std::int64_t playerScore, bool isMe, bool showSuffix,
                const std::string& leaderboardName = {});
    std::function<void(const PlayerProfile&)> ClickHandler;

private:
    void OnClick();

    platform::Ref<platform::Text> ScreenName, PlayerScore;
    platform::Ref<PlayerProfilePic> ProfilePic;
    platform::Ref<ExperienceBar> xpBar;
    std::optional<PlayerProfile> shown;
};

/// Returns the player's current score on a board; none for a board whose scores only the service has.
std::optional<std::int64_t> GetMyScore(const std::string& leaderboardName);

} // namespace client
