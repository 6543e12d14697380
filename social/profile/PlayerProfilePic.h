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

/// Shows a player's picture, frame, level, name and flag. A layout may leave out any of them. Updates when the profile
/// changes.
class PlayerProfilePic : public platform::Component {
public:
    /// Shows the current player with the player's cosmetic frame or, without one, the frame of the player's league. If
    /// `leagueOverride` is not empty, shows the frame of that league instead.
    platform::Task<void> InitAsMe(std::string leagueOverride = {});
    /// Shows another player. Without a profile, shows a practice bot if `isPracticeBot`, or else an unknown player.
    /// `customIcon` is the practice bot's picture: the name of an avatar, or a URL.
    platform::Task<void> InitAsOther(std::optional<PlayerProfile> profile, bool isPracticeBot = false,
                                     std::string customIcon = {});
    /// Shows another player by id. Loads the profile from the service if it is not cached.
    platform::Task<void> InitAsOther(std::int64_t playerId);
    platform::Task<void> Init(PlayerProfile profile);
    /// Shows only the frame of a league, without a player.
    void InitFrameOnly(const std::string& league);

    /// Opens a player's card. The profile feature sets this function.
    static inline std::function<void(const PlayerProfile&)> ShowCard;
    /// Returns the league whose frame is shown for a bot. The league feature sets this function.
    static inline std::function<std::string(std::int64_t)> LeagueOfBot;

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void ResetForPlayer(std::int64_t playerId);
    void ShowNames(const PlayerProfile& profile);
    void ShowEmblem(const PlayerProfile& profile);
    /// Shows the flag of the player's country. Hides it if `profile` is null.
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
    platform::Ref<StateSwitch> XpStateSwitch; // states: "unlocked" or "hidden"
    platform::Ref<client::FlagDisplay> FlagDisplay;
    bool HideFlag = false, HideEmblem = false, InitAsMeOnStart = false, includeLevelPrefix = false;

    platform::Ref<platform::Node> pictureContainer, cosmeticFrame;
    std::string shownLeague; // the value of `leagueOverride` in the last call of InitAsMe
    int latestRequestNumber = 0;
    std::int64_t shownPlayerId = 0;
    std::optional<PlayerProfile> shownOtherPlayer;
    int cosmeticFrameEtid = 0;
};

/// Creates the cosmetic frame of the content record `etid`, in the size of the parent. Returns null if the record has
/// no frame.
platform::Node* LoadCosmeticFrame(int etid, platform::Node& parent);
/// Returns the id of the style in which the player's name is drawn; 0 if there is none, or if styles are turned off.
int GetNameStyle(const PlayerProfile& profile);
/// Returns a text with the player's level. If the name ends in a number that distinguishes players with the same name,
/// the text begins with that number.
std::string DescribeSuffixAndLevel(const PlayerProfile& profile);
/// Whether the player can use a picture from another service, such as a social network.
bool HasProviderPicture();
/// Returns the parts of a profile that determine which picture is shown.
PlayerPicture ToPicture(PlayerProfile profile);
/// Returns the current player's picture. Includes changes of cosmetics that the service may not know yet.
PlayerPicture GetMyPicture();

} // namespace client
