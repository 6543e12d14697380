#include "lobby/feature_unlock/FeatureTeaserHUD.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "lobby/feature_unlock/FeatureUnlocks.h"
#include "platform/motion/Move.h"
#include "platform/scene/Description.h"
#include "state/Flags.h"
#include "state/PlayerStats.h"
#include "state/Requirements.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using game::FeatureTeaser;

namespace {

using Teasers = google::protobuf::RepeatedPtrField<FeatureTeaser>;

const game::FeatureTeaserComponent* Configuration() {
    return GameState::Player
               ? game::FindComponent<game::FeatureTeaserComponent>(*GameState::Player, game::KnownETs::FeatureTeams)
               : nullptr;
}

/// Returns the result of `call(requirements, isLesson)`. `requirements` are the conditions for unlocking the feature,
/// daily bonus or lesson that the record defines. For other records, returns 0 or false.
template <class Call> auto WithRequirements(const game::EntityTemplate* record, Call call) {
    if (const auto* feature = game::FindComponent<game::FeatureComponent>(record))
        return call(game::RequirementsOf(*feature), false);
    if (const auto* bonus = game::FindComponent<game::DailyBonusSystemComponent>(record))
        return call(game::RequirementsOf(*bonus), false);
    if (const auto* script = game::FindComponent<game::UxScriptComponent>(record))
        return call(game::RequirementsOf(*script), true);
    return decltype(call(nullptr, false))();
}

bool IsLocked(const game::LivePlayer& player, int etid) {
    return WithRequirements(player.Templates().GetEntityTemplateById(etid),
                            [&](const game::RequirementSet* requirements, bool isLesson) {
                                return !(isLesson && game::IsUXScriptComplete(player, etid)) &&
                                       !game::CheckVisibleAndUnlocked(requirements, player, GameTime::Now());
                            });
}

/// Whether the player's turns already count towards unlocking features. Turns in the first matches, which are lessons,
/// do not count.
bool DoTurnsCount(const game::Player& player) {
    return game::CountStartedMatches(player) > game::Newcomer::MatchesWithoutOffers ||
           player.recent_matches_completed_size() >= game::Newcomer::MatchesWithoutOffers;
}

std::string DescribeUnlockTime(const game::LivePlayer& player, int featureEtid) {
    const int turns = DoTurnsCount(player) ? game::TurnsUntilUnlocked(player, featureEtid) : 0;
    if (turns == 0) return Loc::alize("feature_unlocks_soon");
    const bool opensTomorrow = game::UnlocksTomorrow(player, featureEtid, GameTime::Now());
    return Loc::alize(opensTomorrow ? "feature_unlocks_turns_or_tomorrow" : "feature_unlocks_turns",
                      {{"turns", std::to_string(turns)}});
}

} // namespace

platform::Task<void> ShowLockedFeatureInfo(std::string name, int featureEtid) {
    const auto* feature = game::FindComponent<game::FeatureComponent>(*GameState::Player, featureEtid);
    const std::string description =
        feature && feature->has_feature_description() ? Loc::alize(feature->feature_description()) + "\n" : "";
    co_await AlertDialog::Display(std::move(name),
                                  description + DescribeUnlockTime(*GameState::Player, featureEtid) + ".");
}

void FeatureTeaserButton::Describe(platform::Description& d) {
    d.Bind<&FeatureTeaserButton::Container, &FeatureTeaserButton::FeatureName, &FeatureTeaserButton::UnlocksAtLevel,
           &FeatureTeaserButton::OnClicked>();
}

int FeatureTeaserButton::GetUnlockLevel(const game::LivePlayer& player, const FeatureTeaser& teaser) {
    if (teaser.override_level_unlock() > 0) return teaser.override_level_unlock();
    return WithRequirements(player.Templates().GetEntityTemplateById(teaser.feature_etid()),
                            [](const game::RequirementSet* requirements, bool isLesson) {
                                if (!requirements) return 0;
                                for (const auto& requirement :
                                     isLesson ? requirements->visible() : requirements->unlock())
                                    if (requirement.requirement_type() == game::TotalLevelsCompletedRequirement)
                                        return requirement.check_amount() + 1;
                                return 0;
                            });
}

void FeatureTeaserButton::Render(const FeatureTeaser& teaser) {
    const game::LivePlayer& player = *GameState::Player;
    FeatureName->SetText(Loc::alize(player.Templates().GetEntityTemplateName(teaser.feature_etid()) + "_feature_name"));
    featureEtid = teaser.feature_etid();
    const int level = GetUnlockLevel(player, teaser);
    UnlocksAtLevel->SetText(level > 0 ? Loc::alize("feature_unlocks_at", {{"levelNum", FormatNumber(level)}})
                                      : DescribeUnlockTime(player, featureEtid));
}

void FeatureTeaserHUD::Describe(platform::Description& d) {
    d.Bind<&FeatureTeaserHUD::PrimaryButton, &FeatureTeaserHUD::AspirationButton>();
}

const FeatureTeaser* FeatureTeaserHUD::FindNext(const game::LivePlayer& player, const Teasers& teasers) {
    const auto next = std::ranges::find_if(
        teasers, [&](const FeatureTeaser& teaser) { return IsLocked(player, teaser.feature_etid()); });
    return next == teasers.end() ? nullptr : &*next;
}

bool FeatureTeaserHUD::HasLockedFeatures() {
    const auto* configuration = Configuration();
    return configuration && (FindNext(*GameState::Player, configuration->basic_features()) ||
                             FindNext(*GameState::Player, configuration->aspirational_features()));
}

void FeatureTeaserHUD::OnFirstFrame() { HomeEntries::Get().changed.Add(*this, &FeatureTeaserHUD::UpdateButtons); }

void FeatureTeaserHUD::UpdateButtons() {
    if (!GameState::Player) return; // the session has ended
    const auto* configuration = Configuration();
    const auto updateButton = [&](FeatureTeaserButton& button, const Teasers& teasers) {
        const FeatureTeaser* next = FindNext(*GameState::Player, teasers);
        button.node->SetActive(next);
        if (next) button.Render(*next);
    };
    updateButton(*PrimaryButton, configuration ? configuration->basic_features() : Teasers());
    updateButton(*AspirationButton, configuration ? configuration->aspirational_features() : Teasers());
}

void FeatureTeaserHUD::FadeIn(platform::Seconds baseDelay) {
    UpdateButtons();
    for (const auto& button : {PrimaryButton, AspirationButton}) {
        if (!button->node->IsActive()) continue;
        button->Container->opacity = 0;
        FadeTo(*button->Container, 1, {.length = platform::Seconds(.25), .delay = baseDelay});
        baseDelay += platform::Seconds(.5);
    }
}

} // namespace client
