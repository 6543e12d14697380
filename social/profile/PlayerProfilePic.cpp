#include "social/profile/PlayerProfilePic.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Description.h"
#include "services/social/SocialManager.h"
#include "state/ET.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/Levels.h"
#include "state/LivePlayer.h"
#include "ui/ForeignText.h"
#include "ui/PlayerIcons.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Node;
using platform::Ref;
using platform::Task;

namespace {

const PlayerProfile& MyProfile() { return ServiceLocator::Social->Me(); }

int MyLevelIndex() { return game::GetLevelIndex(GameState::Player->record, KnownETs::FeaturePlayerLevel); }

/// A computer is about as good as the player, and the same one always looks the same to him.
int LevelOfBot(std::int64_t playerId) {
    const int mine = MyLevelIndex();
    return Random(std::int32_t(playerId)).Next(std::max(mine - 2, 1), mine + 5);
}

} // namespace

std::string GetDisplayName(const PlayerProfile& profile) {
    const std::string privateName = profile.PrivateName();
    return ShowForeignText(privateName.empty() ? profile.ScreenNameWithoutSuffix() : privateName, 40);
}

PlayerPicture ToPicture(PlayerProfile profile) {
    return {.PlayerId = profile.PlayerId,
            .AvatarUrl = profile.AvatarUrl,
            .CosmeticAvatarId = profile.CosmeticAvatarId,
            .IsBot = profile.IsBot,
            .CanUseUploadedProfilePicture = profile.CanUseUploadedProfilePicture(),
            .ProfilePictureTimestamp = profile.ProfilePictureTimestamp};
}

void PlayerProfilePic::Describe(platform::Description& d) {
    d.Optional<&PlayerProfilePic::PlayerIconHolder, &PlayerProfilePic::BotImage, &PlayerProfilePic::UnknownPlayerImage,
               &PlayerProfilePic::LevelContainer, &PlayerProfilePic::DefaultFrame,
               &PlayerProfilePic::CosmeticFrameContainer, &PlayerProfilePic::NonCosmeticFrameContainer,
               &PlayerProfilePic::LeagueFrames, &PlayerProfilePic::LevelLabel, &PlayerProfilePic::NameLabel,
               &PlayerProfilePic::NameLabelWithoutSuffix, &PlayerProfilePic::FlagDisplay, &PlayerProfilePic::HideFlag,
               &PlayerProfilePic::InitAsMeOnStart>();
}

void PlayerProfilePic::OnCreated() {
    if (!ServiceLocator::Social) return;
    ServiceLocator::Social->OnMyProfileUpdated.Add(*this, [this](const PlayerProfile& me) {
        if (initedPlayerId > 0 && initedPlayerId == me.PlayerId) WrapErrors(InitAsMe());
    });
    if (GameState::Player)
        GameState::Player->events.On<game::ProfilePictureReportedModelEvent>(*this, [this](const auto& reported) {
            if (initAsOtherProfile && initAsOtherProfile->PlayerId == reported.player_id())
                WrapErrors(InitAsOther(initAsOtherProfile));
        });
    if (InitAsMeOnStart) WrapErrors(InitAsMe());
}

void PlayerProfilePic::Rebind(std::int64_t playerId) {
    initedPlayerId = playerId;
    // It goes at the end of the frame; the next one may be there before.
    if (const auto old = std::exchange(loadedProfilePic, {})) platform::Destroy(old.Get());
    SafeSetActive(BotImage, false);
    SafeSetActive(UnknownPlayerImage, false);
    SafeSetActive(CosmeticFrameContainer, false);
    SafeSetActive(NonCosmeticFrameContainer, true);
    node->SetActive(true);
}

void PlayerProfilePic::ShowNames(const PlayerProfile& profile) {
    SafeSetText(NameLabel, ShowForeignText(profile.ScreenName, 40));
    SafeSetText(NameLabelWithoutSuffix, GetDisplayName(profile));
}

void PlayerProfilePic::SetFlag(const PlayerProfile* profile) {
    if (!FlagDisplay) return;
    PlayerProfile shown = profile ? *profile : PlayerProfile();
    const FlagOwner owner{shown.PlayerId, shown.CustomCountry(), shown.HideCountry(), shown.IsDeleted, shown.IsBot};
    FlagDisplay->node->SetActive(!HideFlag && profile && FlagDisplay->Render(&owner));
}

void PlayerProfilePic::SetLeagueFrame(const std::string& leagueId) {
    bool isShown = false;
    for (const auto& frame : LeagueFrames) {
        const bool isOurs = frame->Name() == leagueId;
        frame->SetActive(isOurs);
        isShown = isShown || isOurs;
    }
    SafeSetActive(DefaultFrame, !isShown);
}

Task<void> PlayerProfilePic::InitAsMe() {
    const PlayerProfile& me = MyProfile();
    Rebind(GameState::Player->record.id());
    initAsOtherProfile.reset();
    SetFlag(&me);
    ShowNames(me);
    SafeSetActive(LevelContainer, Feature::IsUnlocked(KnownETs::FeaturePlayerLevel));
    SafeSetText(LevelLabel, std::to_string(MyLevelIndex() + 1));
    SetLeagueFrame(me.CurrentLeague);
    WrapErrors(SetCosmeticFrame(game::FeatureHooks::UsingCosmeticFrameEtid()));
    co_await LoadProfilePic(me);
}

Task<void> PlayerProfilePic::InitAsOther(std::optional<PlayerProfile> profile, bool isPracticeBot,
                                         std::string customIcon) {
    Rebind(profile ? profile->PlayerId : -1);
    initAsOtherProfile = profile;
    SetFlag(profile ? &*profile : nullptr);
    if (!profile) {
        SafeSetActive(LevelContainer, false);
        SetLeagueFrame("");
        SafeSetActive(BotImage, isPracticeBot && customIcon.empty());
        SafeSetActive(UnknownPlayerImage, !isPracticeBot);
        if (!isPracticeBot) SafeSetText(NameLabel, "");
        if (!isPracticeBot || customIcon.empty() || !PlayerIconHolder) co_return;
        loadedProfilePic = customIcon.starts_with("https://") ? co_await LoadCustomIcon(customIcon, PlayerIconHolder)
                                                              : LoadCannedAvatarIcon(customIcon, *PlayerIconHolder);
        co_return;
    }
    const bool hasLevels = Feature::IsUnlocked(KnownETs::FeaturePlayerLevel);
    SafeSetActive(LevelContainer, hasLevels);
    SafeSetText(LevelLabel,
                std::to_string(profile->IsBot && hasLevels ? LevelOfBot(profile->PlayerId) : profile->PlayerLevel));
    ShowNames(*profile);
    SetLeagueFrame(Feature::IsUnlocked(KnownETs::FeatureLeagues) ? profile->CurrentLeague : "");
    WrapErrors(SetCosmeticFrame(profile->CosmeticFrameId));
    co_await LoadProfilePic(*profile);
}

Task<void> PlayerProfilePic::InitAsOther(std::int64_t playerId) {
    const auto loaded = co_await ServiceLocator::Social->LoadPlayerProfiles({playerId});
    const auto found = loaded.find(playerId);
    co_await InitAsOther(found == loaded.end() ? std::nullopt : std::optional(found->second));
}

Task<void> PlayerProfilePic::Init(PlayerProfile profile) {
    return profile.IsMe() ? InitAsMe() : InitAsOther(std::move(profile));
}

Task<void> PlayerProfilePic::LoadProfilePic(PlayerProfile profile) {
    if (!PlayerIconHolder) co_return;
    const std::int64_t wanted = initedPlayerId;
    const Ref<Node> picture = co_await LoadPlayerProfileIcon(ToPicture(std::move(profile)), PlayerIconHolder);
    if (wanted != initedPlayerId || loadedProfilePic) { // it shows somebody else by now
        if (picture) platform::Destroy(picture.Get());
        co_return;
    }
    loadedProfilePic = picture;
}

Task<void> PlayerProfilePic::SetCosmeticFrame(int etid) {
    const auto* cosmetic = etid && CosmeticFrameContainer ? ET::Find<game::CosmeticComponent>(etid) : nullptr;
    if (!cosmetic || !cosmetic->has_frame_icon()) co_return;
    SafeSetActive(CosmeticFrameContainer, true);
    SafeSetActive(NonCosmeticFrameContainer, false);
    if (std::exchange(cosmeticFrameEtid, etid) == etid) co_return;
    if (cosmeticFrame) platform::Destroy(cosmeticFrame.Get());
    cosmeticFrame = platform::Assets::Get().Create(cosmetic->frame_icon().path(), CosmeticFrameContainer.Get());
}

} // namespace client
