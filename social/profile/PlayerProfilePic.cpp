#include "social/profile/PlayerProfilePic.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticsManager.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Description.h"
#include "services/social/LastProfile.h"
#include "services/social/LeagueTier.h"
#include "services/social/SocialManager.h"
#include "social/teams/TeamEmblem.h"
#include "state/ET.h"
#include "state/Feature.h"
#include "state/Levels.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"
#include "ui/PlayerIcons.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UntrustedText.h"

namespace client {

using platform::Node;
using platform::Ref;
using platform::Task;

namespace {

const PlayerProfile& MyProfile() { return ServiceLocator::Social->Me(); }

int MyLevelIndex() { return game::GetLevelIndex(GameState::Player->record, KnownETs::FeaturePlayerLevel); }

bool HasFrame(int etid) {
    const auto* cosmetic = etid ? ET::Find<game::CosmeticComponent>(etid) : nullptr;
    return cosmetic && cosmetic->has_frame_icon();
}

/// Returns a level to show for a bot, close to the current player's level. A bot's level changes only when the current
/// player reaches another level.
int LevelOfBot(std::int64_t playerId) {
    const int myLevel = MyLevelIndex();
    return Random(std::int32_t(playerId)).Next(std::max(myLevel - 2, 1), myLevel + 5);
}

} // namespace

Node* LoadCosmeticFrame(int etid, Node& parent) {
    if (!HasFrame(etid)) return nullptr;
    return platform::Assets::Get().Create(ET::Find<game::CosmeticComponent>(etid)->frame_icon().path(), &parent);
}

std::string DescribeSuffixAndLevel(const PlayerProfile& profile) {
    const bool hasSuffix = profile.ScreenName.contains('#');
    return (hasSuffix ? EscapeUntrustedText(profile.ScreenNameSuffix(), 20) + "  " : "") + profile.LevelLocalized();
}

PlayerPicture ToPicture(PlayerProfile profile) {
    return {.PlayerId = profile.PlayerId,
            .AvatarUrl = profile.AvatarUrl,
            .CosmeticAvatarId = profile.CosmeticAvatarId,
            .IsBot = profile.IsBot,
            .CanUseUploadedProfilePicture = profile.CanUseUploadedProfilePicture(),
            .ProfilePictureTimestamp = profile.ProfilePictureTimestamp};
}

bool HasProviderPicture() {
    const std::string& url = MyProfile().CustomAvatarUrl;
    return !url.empty() && PictureService::Current && PictureService::Current->MayShow(url);
}

PlayerPicture GetMyPicture() {
    PlayerPicture picture = ToPicture(ServiceLocator::Social ? MyProfile() : PlayerProfile());
    if (picture.AvatarUrl.empty() || picture.AvatarUrl == "Avatar:Anon") picture.AvatarUrl = GetLastPicture();
    if (picture.AvatarUrl.empty()) picture.AvatarUrl = "Avatar:Fox";
    picture.CosmeticAvatarId = GameState::Player->record.cosmetic_state().avatar_state().avatar_etid();
    return picture;
}

void PlayerProfilePic::Describe(platform::Description& d) {
    d.Optional<&PlayerProfilePic::PlayerIconHolder, &PlayerProfilePic::BotImage, &PlayerProfilePic::UnknownPlayerImage,
               &PlayerProfilePic::LevelContainer, &PlayerProfilePic::CosmeticFrameContainer,
               &PlayerProfilePic::NonCosmeticFrameContainer, &PlayerProfilePic::LeagueFrame,
               &PlayerProfilePic::LeagueSteps, &PlayerProfilePic::LevelLabel, &PlayerProfilePic::NameLabel,
               &PlayerProfilePic::NameLabelWithoutSuffix, &PlayerProfilePic::FlagDisplay, &PlayerProfilePic::HideFlag,
               &PlayerProfilePic::HideEmblem, &PlayerProfilePic::InitAsMeOnStart, &PlayerProfilePic::includeLevelPrefix,
               &PlayerProfilePic::xpBar, &PlayerProfilePic::XpStateSwitch, &PlayerProfilePic::OnProfileTapped>();
}

void PlayerProfilePic::OnCreated() {
    if (!ServiceLocator::Social) return;
    ServiceLocator::Social->OnMyProfileUpdated.Add(*this, [this](const PlayerProfile& me) {
        if (shownPlayerId > 0 && shownPlayerId == me.PlayerId) WrapErrors(InitAsMe(shownLeague));
    });
    ServiceLocator::Social->OnOtherProfileUpdated.Add(*this, [this](const PlayerProfile& other) {
        if (shownOtherPlayer && shownOtherPlayer->PlayerId == other.PlayerId) WrapErrors(InitAsOther(other));
    });
    if (GameState::Player)
        GameState::Player->events.On<game::ProfilePictureReportedModelEvent>(*this, [this](const auto& reported) {
            if (shownOtherPlayer && shownOtherPlayer->PlayerId == reported.player_id())
                WrapErrors(InitAsOther(shownOtherPlayer));
        });
    if (InitAsMeOnStart) WrapErrors(InitAsMe());
}

void PlayerProfilePic::ResetForPlayer(std::int64_t playerId) {
    shownPlayerId = playerId;
    ++latestRequestNumber;
    if (pictureContainer) platform::Destroy(pictureContainer.Get());
    if (PlayerIconHolder) pictureContainer = CreatePictureNode(*PlayerIconHolder);
    SafeSetActive(BotImage, false);
    SafeSetActive(UnknownPlayerImage, false);
    SafeSetActive(CosmeticFrameContainer, false);
    SafeSetActive(NonCosmeticFrameContainer, true);
    ShowEmblem({});
    for (const auto& label : {NameLabel, NameLabelWithoutSuffix})
        if (label) label->ResetFont();
    node->SetActive(true);
}

void PlayerProfilePic::ShowNames(const PlayerProfile& profile) {
    SafeSetText(NameLabel, EscapeUntrustedText(profile.ScreenName, 40));
    SafeSetText(NameLabelWithoutSuffix, GetDisplayName(profile));
}

/// Shows the emblem of the player's team. Does nothing if the layout has no emblem, or if it sets `HideEmblem`.
void PlayerProfilePic::ShowEmblem(const PlayerProfile& profile) {
    auto* emblem = HideEmblem ? nullptr : node->GetBelow<TeamEmblem>();
    if (emblem) emblem->LoadEmblem(profile);
}

void PlayerProfilePic::SetFlag(const PlayerProfile* profile) {
    if (!FlagDisplay) return;
    PlayerProfile flagProfile = profile ? *profile : PlayerProfile();
    const FlagOwner owner{flagProfile.PlayerId, flagProfile.CustomCountry(), flagProfile.HideCountry(),
                          flagProfile.IsDeleted, flagProfile.IsBot};
    FlagDisplay->node->SetActive(!HideFlag && profile && FlagDisplay->Render(&owner));
}

/// Shows the frame of this league, or no frame if the league is unknown.
void PlayerProfilePic::SetLeagueFrame(const std::string& leagueId) {
    if (!LeagueFrame || !LeagueSteps) return;
    const LeagueStep league(leagueId);
    const auto showSprite = [](platform::Image& image, bool isShown, const std::string& picture) {
        const auto sprite = isShown ? platform::Sprite::Parse(picture) : std::nullopt;
        image.node->SetActive(sprite.has_value());
        if (sprite) image.sprite = *sprite;
        return sprite.has_value();
    };
    const bool isShown = showSprite(*LeagueFrame, !league.family.empty(), "Art/Frames/League" + league.family);
    showSprite(*LeagueSteps, isShown && league.step > 0, fmt::format("Art/Frames/Steps{}", league.step));
}

Task<void> PlayerProfilePic::InitAsMe(std::string leagueOverride) {
    const PlayerProfile& me = MyProfile();
    ResetForPlayer(GameState::Player->record.id());
    shownOtherPlayer.reset();
    SetFlag(&me);
    ShowNames(me);
    ShowEmblem(me);
    ShowLevel(MyLevelIndex() + 1, true);
    shownLeague = std::move(leagueOverride);
    SetLeagueFrame(shownLeague.empty() ? me.CurrentLeague : shownLeague);
    if (shownLeague.empty()) SetCosmeticFrame(CosmeticsManager::UsingCosmeticFrameEtid());
    ApplyNameStyle(CosmeticsManager::UsingCosmeticNameEtid());
    if (xpBar) xpBar->UpdateXpProgressBar(KnownETs::FeaturePlayerLevel);
    if (XpStateSwitch)
        XpStateSwitch->SetState(Feature::IsUnlocked(KnownETs::FeatureAchievements) ? "unlocked" : "hidden");
    if (pictureContainer) co_await LoadPlayerProfileIcon(GetMyPicture(), pictureContainer);
}

Task<void> PlayerProfilePic::InitAsOther(std::optional<PlayerProfile> profile, bool isPracticeBot,
                                         std::string customIcon) {
    // InitAsMe shows the latest cosmetics, which the service may not know yet.
    if (profile && profile->IsMe()) co_return co_await InitAsMe();
    ResetForPlayer(profile ? profile->PlayerId : -1);
    shownOtherPlayer = profile;
    SetFlag(profile ? &*profile : nullptr);
    if (!profile) {
        SafeSetActive(LevelContainer, false);
        SetLeagueFrame("");
        SafeSetActive(BotImage, isPracticeBot && customIcon.empty());
        SafeSetActive(UnknownPlayerImage, !isPracticeBot);
        if (!isPracticeBot) SafeSetText(NameLabel, "");
        if (!isPracticeBot || customIcon.empty() || !pictureContainer) co_return;
        if (customIcon.starts_with("https://"))
            co_await LoadCustomIcon(customIcon, pictureContainer);
        else
            LoadCannedAvatarIcon(customIcon, *pictureContainer);
        co_return;
    }
    const std::int64_t id = profile->PlayerId;
    const bool isBot = profile->IsBot;
    ShowLevel(isBot && Feature::IsUnlocked(KnownETs::FeaturePlayerLevel) ? LevelOfBot(id) : profile->PlayerLevel,
              false);
    ShowNames(*profile);
    ShowEmblem(*profile);
    const std::string league = isBot && LeagueOfBot ? LeagueOfBot(id) : profile->CurrentLeague;
    SetLeagueFrame(Feature::IsUnlocked(KnownETs::FeatureLeagues) ? league : "");
    if (const auto& cosmetics = ServiceLocator::CosmeticsManager; CosmeticsManager::IsCosmeticFramesEnabled()) {
        SetCosmeticFrame(!isBot ? profile->CosmeticFrameId : cosmetics ? cosmetics->GetCosmeticFrameForBot(id) : 0);
    }
    ApplyNameStyle(GetNameStyle(*profile));
    if (pictureContainer) co_await LoadPlayerProfileIcon(ToPicture(*profile), pictureContainer);
}

Task<void> PlayerProfilePic::InitAsOther(std::int64_t playerId) {
    const int requestNumber = ++latestRequestNumber; // numbers the requests, because only the latest one may be shown
    const auto profiles = co_await ServiceLocator::Social->LoadPlayerProfiles({playerId});
    if (latestRequestNumber != requestNumber) co_return; // another player was requested while this profile was loading
    const auto found = profiles.find(playerId);
    co_await InitAsOther(found == profiles.end() ? std::nullopt : std::optional(found->second));
}

Task<void> PlayerProfilePic::Init(PlayerProfile profile) { return InitAsOther(std::move(profile)); }

void PlayerProfilePic::InitFrameOnly(const std::string& league) {
    ResetForPlayer(-1);
    shownOtherPlayer.reset();
    SetFlag(nullptr);
    SafeSetActive(LevelContainer, false);
    SetLeagueFrame(league);
}

void PlayerProfilePic::ShowLevel(int level, bool isMe) {
    SafeSetActive(LevelContainer, Feature::IsUnlocked(KnownETs::FeaturePlayerLevel));
    const std::string number = std::to_string(level);
    SafeSetText(LevelLabel, isMe && includeLevelPrefix ? Loc::alize("level_label", {{"levelNum", number}}) : number);
}

void PlayerProfilePic::ApplyNameStyle(int etid) {
    for (const auto& label : {NameLabel, NameLabelWithoutSuffix})
        if (label && etid) label->UseCosmeticName(etid);
}

int GetNameStyle(const PlayerProfile& profile) {
    if (profile.IsMe()) return CosmeticsManager::UsingCosmeticNameEtid();
    if (!CosmeticsManager::IsCosmeticNameStyleEnabled()) return 0;
    if (!profile.IsBot) return profile.CosmeticNameId;
    const auto& cosmetics = ServiceLocator::CosmeticsManager;
    return cosmetics ? cosmetics->GetCosmeticNameForBot(profile.PlayerId) : 0;
}

void PlayerProfilePic::OnProfileTapped() {
    if (!ShowCard || !ServiceLocator::Social) return;
    if (shownOtherPlayer)
        ShowCard(*shownOtherPlayer);
    else if (shownPlayerId > 0)
        ShowCard(MyProfile());
}

void PlayerProfilePic::SetCosmeticFrame(int etid) {
    if (!etid || !CosmeticFrameContainer || !HasFrame(etid)) return;
    SafeSetActive(CosmeticFrameContainer, true);
    SafeSetActive(NonCosmeticFrameContainer, false);
    if (std::exchange(cosmeticFrameEtid, etid) == etid) return;
    if (cosmeticFrame) platform::Destroy(cosmeticFrame.Get());
    cosmeticFrame = LoadCosmeticFrame(etid, *CosmeticFrameContainer);
}

} // namespace client
