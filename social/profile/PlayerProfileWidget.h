#pragma once

#include "social/profile/PlayerProfilePic.h"

namespace client {

/// A player in a ranking: picture, name and score. For the player of this device the score is what he has now, as the
/// ranking's own may be some minutes old.
class PlayerProfileWidget : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Without a profile he is somebody unknown.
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

/// What the player has of that which a ranking counts; none for a ranking that the game does not keep itself.
std::optional<std::int64_t> GetMyScore(const std::string& leaderboardName);

} // namespace client
