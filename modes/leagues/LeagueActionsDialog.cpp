#include "modes/leagues/LeagueActionsDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "app/util/TimeFormat.h"
#include "content/KnownETs.h"
#include "match/lobby/NewMatches.h"
#include "modes/leagues/GameLeagueManager.h"
#include "state/BoardSizes.h"
#include "state/Feature.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace client {

using namespace std::chrono_literals;
using namespace game::KnownETs;

namespace {

/// A kind of action that earns league points, recognised by the end of the action's name.
struct ActionKind {
    std::string_view suffix;
    // The action is available if any of these features is unlocked. An empty list means that it is always available.
    std::vector<int> unlockingFeatures;
    const char* icon;
};
const ActionKind actionKinds[] = {{"MatchFast", {DuelMatches, FastMatches}, "Art/Icons/Clock"},
                                  {"Match", {}, "Art/Icons/Trophy"},
                                  {"PlayValidLetter", {DuelMatches, FastMatches}, "Art/Icons/Tile"},
                                  {"StakesMatch", {FeatureHighStakes}, "Art/Icons/Gem"}};

/// Returns the kind of a league action. Returns null if the action is unknown, or if the player has unlocked no game
/// mode in which it is possible.
const ActionKind* FindAvailableKind(const std::string& action) {
    const std::string name = action.substr(0, action.find_first_of("0123456789"));
    for (const ActionKind& kind : actionKinds) {
        if (!name.ends_with(kind.suffix) || (kind.unlockingFeatures.empty() && name.contains("Stakes"))) continue;
        return kind.unlockingFeatures.empty() || std::ranges::any_of(kind.unlockingFeatures, &Feature::IsUnlocked)
                   ? &kind
                   : nullptr;
    }
    return nullptr;
}

/// Returns the difficulty in an action's name, such as "Easy" for "WinEasyMatchFast"; empty if there is none.
std::string DifficultyIn(std::string_view action) {
    for (const char* difficulty : game::BoardSizes)
        if (action.contains(difficulty)) return difficulty;
    return {};
}

void StartMatchForAction(const std::string& action) {
    BaseScene* scene = ServiceLocator::UI->ActiveScene();
    if (!scene || !FindAvailableKind(action)) return;
    ServiceLocator::UI->CloseAllDialogs();
    const std::string difficulty = DifficultyIn(action);
    if (action.contains("Stakes")) {
        GameState::SetCurrentChallengesDifficulty(difficulty);
        HomeEntries::Get().OpenFeature(FeatureHighStakes, "league_actions");
        return;
    }
    if (!difficulty.empty()) GameState::SetCurrentGameDifficulty(difficulty);
    const bool isAgainstClock = !action.ends_with("Match");
    WrapErrors(!isAgainstClock                    ? BeginRandomMatch(*scene)
               : Feature::IsUnlocked(DuelMatches) ? BeginDuelMatch(*scene)
                                                  : BeginFastMatch(*scene));
}

} // namespace

platform::Task<bool> LeagueActionsDialog::Display() {
    Stats::Count(StatsAction::leagues_view_how_to_earn_points);
    return ShowForAnswer<bool>("UI/Leagues/LeagueActionsDialog");
}

void LeagueActionsDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&LeagueActionsDialog::Sheet, &LeagueActionsDialog::ActionList>();
}

void LeagueActionsDialog::Show() {
    ListItems rows;
    const auto* rules = GameLeagueManager::Service().Rules();
    for (const auto& action : rules ? rules->ScoringActions : std::vector<LeagueScoringAction>()) {
        if (action.HideInActionList || !FindAvailableKind(action.ScoringName)) continue;
        auto row = std::make_shared<LeagueActionCellData>();
        row->Action = action;
        rows.push_back(std::move(row));
    }
    const float width = Sheet->Size().x;
    Sheet->SetSize({width, std::min(2100.0F, 630 + 178 * float(rows.size()))});
    ActionList->Init();
    ActionList->Populate(std::move(rows));
}

void LeagueActionLineItem::Describe(platform::Description& d) {
    using Row = LeagueActionLineItem;
    ListCellItem::Describe(d);
    d.Bind<&Row::TitleLabel, &Row::PointLabel, &Row::BonusState, &Row::BonusPointLabel, &Row::BonusTimeRemaining,
           &Row::ActionImage, &Row::OnDeepLinkClicked>();
    d.Optional<&Row::BonusAmount>();
}

void LeagueActionLineItem::OnNewDataReceived() {
    const auto& action = DataAs<LeagueActionCellData>().Action;
    TitleLabel->SetText(Loc::alize("leagueactiondesc_" + boost::to_lower_copy(action.ScoringName)));
    const ActionKind* kind = FindAvailableKind(action.ScoringName);
    SafeSetSprite(ActionImage, !action.IconName.empty() ? "Art/Icons/" + action.IconName
                               : kind                   ? kind->icon
                                                        : "Art/Icons/Trophy");
    RenderPointsWithBonus();
}

void LeagueActionLineItem::OnFrame() {
    if (lastTick && platform::MainLoop::Get().RealTime() - *lastTick >= leagueTickInterval) RenderPointsWithBonus();
}

void LeagueActionLineItem::RenderPointsWithBonus() {
    lastTick = platform::MainLoop::Get().RealTime();
    const auto& action = DataAs<LeagueActionCellData>().Action;
    const CurrentLeagueBonus bonus = ServiceLocator::Leagues->BonusFor(action.ScoringName);
    const int points = ServiceLocator::Leagues->GetLeaguePointsForAction(action.ScoringName, 1, false);
    BonusState->SetActive(bonus.EndsOn.has_value());
    PointLabel->SetText(bonus.EndsOn ? "" : "+" + FormatNumber(points));
    if (!bonus.EndsOn) return;
    BonusPointLabel->SetText("+" + FormatNumber(points));
    SafeSetText(BonusAmount, FormatFactor(bonus.Factor));
    BonusTimeRemaining->SetText(FormatTime(*bonus.EndsOn - GameTime::Now(), 1));
}

void LeagueActionLineItem::OnDeepLinkClicked() {
    StartMatchForAction(DataAs<LeagueActionCellData>().Action.ScoringName);
}

} // namespace client
