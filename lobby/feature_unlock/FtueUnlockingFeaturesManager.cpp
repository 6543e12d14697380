#include "lobby/feature_unlock/FtueUnlockingFeaturesManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "lobby/feature_unlock/FeatureTeaserHUD.h"
#include "lobby/feature_unlock/FeatureUnlockedDialog.h"
#include "lobby/feature_unlock/FeatureUnlocks.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/RequirementValues.h"
#include "ui/places/HomeEntries.h"

namespace client {

using game::FeatureComponent;
using game::FeatureUnlockedPrompt;
using platform::Task;

bool FtueUnlockingFeaturesManager::CheckFeaturePromptRequirements(int featureEtid,
                                                                  const FeatureUnlockedPrompt*& prompt) {
    prompt = nullptr;
    const game::LivePlayer& player = *GameState::Player;
    const auto* feature = game::FindComponent<FeatureComponent>(player, featureEtid);
    if (!feature) return false;
    for (const FeatureUnlockedPrompt& candidate : feature->feature_unlocked_prompts())
        if (game::CheckVisibility(game::RequirementsOf(candidate), player, GameTime::Now())) {
            prompt = &candidate;
            return true;
        }
    return feature->feature_unlocked_prompts().empty();
}

bool FtueUnlockingFeaturesManager::CanAnnounce(int featureEtid, const FeatureUnlockedPrompt*& prompt) {
    return CheckFeaturePromptRequirements(featureEtid, prompt) && prompt && !prompt->dialog_asset().path().empty() &&
           !game::HasSeenNewFeatureDialog(GameState::Player->record, featureEtid) && Feature::IsUnlocked(featureEtid);
}

std::optional<FtueUnlockingFeaturesManager::Announcement> FtueUnlockingFeaturesManager::RefreshAnnouncements() {
    const game::LivePlayer& player = *GameState::Player;
    // Checks all features, even after it has found an announcement, because each check also records when the feature
    // was unlocked.
    std::optional<Announcement> firstAnnouncement;
    for (const auto* record : player.Templates().GetEntityTemplatesByTag(game::Feature)) {
        Announcement candidate{record->entity_template_id()};
        if (!CanAnnounce(candidate.featureEtid, candidate.prompt)) continue;
        const auto& skip = candidate.prompt->requirements().skip();
        const bool isKnown = !skip.empty() && game::CheckRequirements(skip, player, GameTime::Now());
        if (isKnown || game::WasFeatureUnlockedDaysAgo(player.record, candidate.featureEtid, GameTime::Now()))
            // The player already knows the feature, or it was unlocked days ago: do not announce it any more.
            WrapErrors(MarkFeatureSeen(candidate.featureEtid));
        else if (!firstAnnouncement)
            firstAnnouncement = candidate;
    }
    return firstAnnouncement;
}

Task<void> FtueUnlockingFeaturesManager::OnSessionStart(bool) {
    if (!GameState::Player) co_return;
    co_await RecordFormerUnlocks();
    OnSuspend();
    RefreshAnnouncements();
}

void FtueUnlockingFeaturesManager::OnSuspend() {
    if (!GameState::Player) return;
    for (const auto* record : GameState::Player->Templates().GetEntityTemplatesByTag(game::Feature))
        if (const auto* feature = game::FindComponent<FeatureComponent>(record);
            feature && feature->has_feature_unlock_config())
            // The result is not needed: if the feature is unlocked, the call records that.
            Feature::IsUnlocked(record->entity_template_id());
}

/// Records once which features the player has unlocked by the rules of older versions. Otherwise these features would
/// become locked again.
Task<void> FtueUnlockingFeaturesManager::RecordFormerUnlocks() {
    using namespace game::KnownETs;
    static constexpr std::pair<int, int> formerTurns[] = {
        {FeatureDailyGoals, 5},  {MainDailyBonusEtid, 5},           {DailyBonusTurns, 5},
        {FeatureEvents, 10},     {FeaturePointsChest, 10},          {FeatureW2ELadder, 10},
        {FeatureLeagues, 12},    {FeatureEventsSolo, 15},           {FeatureVarav, 18},
        {FeaturePickPrize, 20},  {FeatureSeasonalAchievements, 20}, {FeatureSoloMode, 24},
        {FeatureDuelJourney, 36}};
    constexpr const char* formerUnlocksRecordedFlag = "former_features_kept";
    const game::LivePlayer& player = *GameState::Player;
    if (game::CheckFlag(player, formerUnlocksRecordedFlag)) co_return;
    std::vector commands{game::CreateSetFlagCommand(formerUnlocksRecordedFlag, 1)};
    for (const auto& [feature, turns] : formerTurns)
        if (game::GetTurnsCompletedForFeatures(player) >= turns)
            commands.push_back(game::CreateLogFeatureUnlockedCommand(feature));
    co_await EnqueueTogether(std::move(commands));
}

bool FtueUnlockingFeaturesManager::TryShowFeatureUnlockedDialog() {
    const auto found = GameState::Player ? RefreshAnnouncements() : std::nullopt;
    if (!found) return false;
    FeatureUnlockedDialog::Display(found->featureEtid, *found->prompt);
    WrapErrors(MarkFeatureSeen(found->featureEtid));
    Stats::Count(
        StatsAction::new_feature_pop_up,
        {{StatsProp::entity_template_name, GameState::Player->Templates().GetEntityTemplateName(found->featureEtid)}});
    return true;
}

Task<void> FtueUnlockingFeaturesManager::MarkFeatureSeen(int featureEtid) {
    co_await Enqueue(game::CreateMarkGenericNewFeatureDialogSeenCommand(featureEtid));
}

const FtueUnlockingFeaturesManager::FeaturesByDay&
FtueUnlockingFeaturesManager::GetFeatureComponentsDaysUnlockDictionary() {
    if (featuresByDay) return *featuresByDay;
    featuresByDay.emplace();
    for (const auto* record : GameState::Player->Templates().GetEntityTemplatesByTag(game::Feature)) {
        const auto* feature = game::FindComponent<FeatureComponent>(record);
        const auto day = feature ? game::UnlockDayOf(feature->feature_unlock_config()) : 0;
        const int etid = record->entity_template_id();
        if (day > 0 && Feature::IsVisible(etid)) (*featuresByDay)[day - 1].emplace_back(etid, feature);
    }
    return *featuresByDay;
}

void FtueUnlockingFeaturesManager::ResetFeatureUnlocks() {
    GameState::Player->record.clear_ftue_unlocking_features_state();
}

void RegisterFeatureUnlocks(Features& features) {
    game::RegisterRequirement(game::FtueFeatureUnlockedRequirement,
                              [](const game::LivePlayer& player, const game::Requirement& requirement, platform::Time) {
                                  return int(game::CheckFtueFeatureUnlocked(player, requirement.check_subject_id()));
                              });
    features.Manager(ServiceLocator::FtueUnlockingFeaturesManager);
    features.At(LifecycleEvent::Suspend, ServiceLocator::FtueUnlockingFeaturesManager,
                &FtueUnlockingFeaturesManager::OnSuspend);
    features.AtSessionStart(ServiceLocator::FtueUnlockingFeaturesManager,
                            &FtueUnlockingFeaturesManager::OnSessionStart);
    features.Layout<GenericFeatureUnlockedDialog>("UI/Dialogs/GenericFeatureUnlockedDialog");
    features.Widget<FeatureTeaserButton>();
    HomeEntries::Get().AddEntry<FeatureTeaserHUD>(MatchListRow::Teasers, "UI/Lobby/FeatureTeaserHUD",
                                                  &FeatureTeaserHUD::HasLockedFeatures);
    HomeEntries::Get().AddPrompt(HomePrompt::FeatureUnlocked, [](HomeArrival) -> Task<bool> {
        co_return ServiceLocator::FtueUnlockingFeaturesManager->TryShowFeatureUnlockedDialog();
    });
}

} // namespace client
