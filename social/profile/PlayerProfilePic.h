#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "services/social/PlayerProfile.h"
#include "social/profile/ExperienceBar.h"
#include "ui/localization/FlagDisplay.h"
#include "ui/PlayerIcons.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TextLabel.h"

namespace client {

/// Shows a player: picture, frame, level, name and flag, as far as the layout has them. Follows changes of the profile.
class PlayerProfilePic : public platform::Component {
public:
    /// Shows the current player. `leagueOverride` replaces the league whose frame is shown.
    platform::Task<void> InitAsMe(std::string leagueOverride = {});
    /// Shows another player. Without a profile it is a practice bot, or an unknown player. `customIcon` is the picture
    /// of a practice bot: the name of an avatar, or a URL.
    platform::Task<void> InitAsOther(std::optional<PlayerProfile> profile, bool isPracticeBot = false,
                                     std::string customIcon = {});
    /// Loads the profile from the service if necessary.
    platform::Task<void> InitAsOther(std::int64_t playerId);
    platform::Task<void> Init(PlayerProfile profile);
    /// Shows the frame of a league without a player.
    void InitFrameOnly(const std::string& league);

    /// Opens a player's card. Set by the feature that has the cards.
    static inline std::function<void(const PlayerProfile&)> ShowCard;
    /// Returns the league to show for a bot. Set by the feature that has the leagues.
    static inline std::function<std::string(std::int64_t)> LeagueOfBot;

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void ResetForPlayer(std::int64_t playerId);
    void ShowNames(const PlayerProfile& profile);
    void ShowEmblem(const PlayerProfile& profile);
    void SetFlag(const PlayerProfile* profile);
    void ApplyNameStyle(int etid);
    void ShowLevel(int level, bool isMe);
    void OnProfileTapped();
    void SetLeagueFrame(const std::string& leagueId);
    void SetCosmeticFrame(int etid);

    platform::Ref<platform::Node> PlayerIconHolder, BotImage, UnknownPlayerImage, LevelContainer;
    platform::Ref<platform::Node> CosmeticFrameContainer, NonCosmeticFrameContainer;
    platform::Ref<platform::Image> LeagueFrame, LeagueSteps;
    platform::Ref<platform::Text> LevelLabel;
    platform::Ref<TextLabel> NameLabel, NameLabelWithoutSuffix;
    platform::Ref<ExperienceBar> xpBar;
    platform::Ref<StateSwitch> XpStateSwitch; // "unlocked" or "hidden"
    platform::Ref<client::FlagDisplay> FlagDisplay;
    bool HideFlag = false, HideEmblem = false, InitAsMeOnStart = false, includeLevelPrefix = false;

    platform::Ref<platform::Node> pictureContainer, cosmeticFrame;
    std::string shownLeague; // the league that InitAsMe was given
    int bindCount = 0;
    std::int64_t initedPlayerId = 0;
    std::optional<PlayerProfile> initAsOtherProfile;
    int cosmeticFrameEtid = 0;
};

/// Creates the frame of a content record, which fills the parent; null if it has none.
platform::Node* LoadCosmeticFrame(int etid, platform::Node& parent);
/// Returns the player's name style; 0 if there is none, or if styles are turned off.
int GetNameStyle(const PlayerProfile& profile);
/// Returns the number after the player's name, which distinguishes players with the same name, and the level.
std::string DescribeSuffixAndLevel(const PlayerProfile& profile);
/// Whether the player has a picture at another provider, which the game can show.
bool HasProviderPicture();
/// Returns the parts of a profile that decide about the picture.
PlayerPicture ToPicture(PlayerProfile profile);
/// Returns the current player's picture, including the latest change of cosmetics.
PlayerPicture GetMyPicture();

} // namespace client
