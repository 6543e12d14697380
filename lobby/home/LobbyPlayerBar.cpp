#include "lobby/home/LobbyPlayerBar.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticsManager.h"
#include "lobby/home/PlayerPicture.h"
#include "platform/scene/Description.h"
#include "services/social/SocialManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/Levels.h"
#include "state/LivePlayer.h"
#include "state/PlayerStats.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using game::KnownETs::FeatureAchievements;
using game::KnownETs::FeatureCosmeticAvatars;
using game::KnownETs::FeatureMOTD;
using game::KnownETs::FeaturePlayerProfile;
using game::KnownETs::FeatureSettingsMenu;

void LobbyPlayerBar::Describe(platform::Description& d) {
    d.Bind<&LobbyPlayerBar::ProfileIcon, &LobbyPlayerBar::Coins, &LobbyPlayerBar::Gems>();
    d.Optional<&LobbyPlayerBar::EditButton, &LobbyPlayerBar::StatsButton, &LobbyPlayerBar::MOTDButton,
               &LobbyPlayerBar::editNewBadge, &LobbyPlayerBar::editNewDot, &LobbyPlayerBar::coinStoreBadge,
               &LobbyPlayerBar::coinFreeBadge, &LobbyPlayerBar::xpProgressContainer,
               &LobbyPlayerBar::playerNameContainer, &LobbyPlayerBar::LevelText, &LobbyPlayerBar::NameText,
               &LobbyPlayerBar::OnProfileClicked, &LobbyPlayerBar::OnEditClicked, &LobbyPlayerBar::OnStatsClicked,
               &LobbyPlayerBar::OnMOTDButtonClicked, &LobbyPlayerBar::OnSettingsClicked>();
}

void LobbyPlayerBar::Init() {
    Coins->Init(game::KnownETs::Coins);
    Gems->Init(game::KnownETs::ResourceGems);
    WrapErrors(ShowMyPicture(ProfileIcon));
    if (ServiceLocator::Social)
        ServiceLocator::Social->OnMyProfileUpdated.Add(*this, [this](const PlayerProfile&) {
            WrapErrors(ShowMyPicture(ProfileIcon));
            Render();
        });
    HomeEntries::Get().changed.Add(*this, &LobbyPlayerBar::Render);
    Render();
}

void LobbyPlayerBar::Render() {
    if (!GameState::Player) return;
    const HomeEntries& home = HomeEntries::Get();
    SafeSetActive(MOTDButton, home.HasBadge(HomeBadge::Messages));
    SafeSetActive(StatsButton, home.HasDestination(FeaturePlayerProfile));
    const bool hasFreeCoins =
        GetExperimentVariant(ExperimentNames::ShopFreeCoins) > 0 && home.HasBadge(HomeBadge::FreeCoins);
    SafeSetActive(coinFreeBadge, hasFreeCoins);
    // Both badges have the same position, so this one is hidden while the other is shown.
    SafeSetActive(coinStoreBadge, !hasFreeCoins && home.HasBadge(HomeBadge::Coins));
    RenderEditBadges();

    const bool showsLevel = Feature::IsUnlocked(FeatureAchievements);
    const auto& social = ServiceLocator::Social;
    const bool hasAccount = social && !social->IsOffline() && game::HasSetupAccount(*GameState::Player);
    const bool hasName = hasAccount || (social && social->Me().HasCustomScreenName);
    const std::string name = hasName ? social->Me().ScreenNameWithoutSuffix() : "";
    SafeSetActive(xpProgressContainer, showsLevel);
    if (xpProgressContainer && showsLevel) xpProgressContainer->UpdateXpProgressBar(game::KnownETs::FeaturePlayerLevel);
    SafeSetActive(playerNameContainer, !showsLevel && !name.empty());
    const int level = game::GetDisplayedLevelIndex(GameState::Player->record, game::KnownETs::FeaturePlayerLevel) + 1;
    SafeSetText(LevelText, game::General, "home_level", {{"level", std::to_string(level)}});
    SafeSetText(NameText, name);
    if (NameText) NameText->UseCosmeticName(CosmeticsManager::UsingCosmeticNameEtid());
}

void LobbyPlayerBar::RenderEditBadges() {
    const game::LivePlayer& player = *GameState::Player;
    SafeSetActive(EditButton, HomeEntries::Get().HasDestination(FeatureCosmeticAvatars));
    const std::string flag = player.Templates().GetEntityTemplateName(FeatureCosmeticAvatars) + "_seen";
    const bool isSeen = game::CheckFlag(player, flag), isNew = game::IsNewFeature(player, FeatureCosmeticAvatars);
    const bool isBeginner =
        GetExperimentVariant(ExperimentNames::FtueDetails) == 1 && game::GetTotalMatchesCompleted(player) <= 4;
    SafeSetActive(editNewBadge, !isSeen && isNew);
    SafeSetActive(editNewDot, !isSeen && !isNew && !isBeginner);
}

void LobbyPlayerBar::OnProfileClicked() {
    const HomeEntries& home = HomeEntries::Get();
    if (GetExperimentVariant(ExperimentNames::CosmeticAvatars) > 0 &&
        home.OpenFeature(FeatureCosmeticAvatars, "hud_profile"))
        return;
    if (!home.OpenFeature(FeaturePlayerProfile, "hud_profile")) OnSettingsClicked();
}

void LobbyPlayerBar::OnEditClicked() { HomeEntries::Get().OpenFeature(FeatureCosmeticAvatars, "hud_edit"); }
void LobbyPlayerBar::OnStatsClicked() { HomeEntries::Get().OpenFeature(FeaturePlayerProfile, "hud"); }
void LobbyPlayerBar::OnMOTDButtonClicked() { HomeEntries::Get().OpenFeature(FeatureMOTD, "hud"); }
void LobbyPlayerBar::OnSettingsClicked() { HomeEntries::Get().OpenFeature(FeatureSettingsMenu, "hud"); }

} // namespace client
