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

/// A player wherever one is shown: picture, frame, level, name and flag, as far as the layout has them. It follows what
/// the player changes about himself.
class PlayerProfilePic : public platform::Component {
public:
    /// The player of this device; as he would look in another league, if one is named.
    platform::Task<void> InitAsMe(std::string leagueOverride = {});
    /// Somebody else; without a profile a computer on this device, or nobody that we know. A practice opponent may have
    /// a picture of his own: the name of one of the game's avatars, or an address.
    platform::Task<void> InitAsOther(std::optional<PlayerProfile> profile, bool isPracticeBot = false,
                                     std::string customIcon = {});
    /// Asks the service who that is, if need be.
    platform::Task<void> InitAsOther(std::int64_t playerId);
    platform::Task<void> Init(PlayerProfile profile);
    /// Nobody's: what those of that league have around their pictures.
    void InitFrameOnly(const std::string& league);

    /// Opens a player's card; set by the feature that has them.
    static inline std::function<void(const PlayerProfile&)> ShowCard;
    /// In which league a computer seems to play; set by the feature that has them.
    static inline std::function<std::string(std::int64_t)> LeagueOfBot;

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void Rebind(std::int64_t playerId);
    void ShowNames(const PlayerProfile& profile);
    void ShowEmblem(const PlayerProfile& profile);
    void SetFlag(const PlayerProfile* profile);
    void WearNameStyle(int etid);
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

    platform::Ref<platform::Node> picturePlace, cosmeticFrame;
    std::string shownAsIn; // of the player himself: the league that was asked for
    int timesBound = 0;
    std::int64_t initedPlayerId = 0;
    std::optional<PlayerProfile> initAsOtherProfile;
    int cosmeticFrameEtid = 0;
};

/// The frame of a content record, filling the parent; null when it has none.
platform::Node* LoadCosmeticFrame(int etid, platform::Node& parent);
/// The name style that he wears, as far as these are shown; 0 for none.
int GetNameStyle(const PlayerProfile& profile);
/// What tells him from others of that name, and how far he has come.
std::string DescribeStranger(const PlayerProfile& profile);
/// Whether the player has a picture elsewhere, from where the game shows it.
bool HasPictureElsewhere();
/// What his picture is chosen from.
PlayerPicture ToPicture(PlayerProfile profile);
/// How the player of this device looks: what he has put on a moment ago counts already.
PlayerPicture GetMyPicture();

} // namespace client
