#include "match/lobby/OfferedMatches.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lobby/DifficultyWidget.h"
#include "match/lobby/NewMatches.h"
#include "match/rules/BoardNames.h"
#include "services/social/SocialManager.h"
#include "social/profile/PlayerProfilePic.h"
#include "state/BoardSizes.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/BaseScene.h"
#include "ui/UIManager.h"

namespace client {

namespace {

constexpr int maxRows = 4, minStreakToSuggest = 10, matchesBetweenSuggestions = 5;

std::shared_ptr<NewBotMatchItemData> MakeRow(std::string difficulty, std::int64_t bot = 0) {
    const auto row = std::make_shared<NewBotMatchItemData>();
    row->matchDifficulty = std::move(difficulty);
    row->ForceBotId = bot;
    return row;
}

/// Returns a difficulty at which the player has a long winning streak; empty if there is none, or if no suggestion is
/// due yet.
std::string FindDifficultyToSuggest() {
    const game::Player& player = GameState::Player->record;
    for (const std::string difficulty : game::BoardSizes) {
        const auto stats = player.player_stats().find(difficulty);
        if (stats != player.player_stats().end() && stats->second.cur_win_streak() >= minStreakToSuggest &&
            game::GetCounterValue(player, difficulty + "BotMatchesStarted") % matchesBetweenSuggestions == 0)
            return difficulty;
    }
    return "";
}

} // namespace

ListItems MakeBotMatchRows(const std::string& difficulty, const std::string& firstDifficulty) {
    const auto& bots = ServiceLocator::Social->Bots();
    if (bots.empty()) return {};
    if (GetExperimentVariant(ExperimentNames::FtueDetails) != 1) return {MakeRow(difficulty)};
    const size_t firstBot = size_t(Random::Shared().Next(int(bots.size())));
    return {MakeRow(firstDifficulty, bots[firstBot]), MakeRow(difficulty, bots[(firstBot + 1) % bots.size()])};
}

ListItems SuggestBotMatches(int myTurns) {
    if (!OnlineMatches()) return {};
    if (GetExperimentVariant(ExperimentNames::SimilarBotMatch) > 0 && !myTurns) return MakeBotMatchRows("Hard", "Hard");
    if (GetExperimentVariant(ExperimentNames::BotDifficultyStreak) <= 0) return {};
    const std::string difficulty = FindDifficultyToSuggest();
    return difficulty.empty() ? ListItems() : MakeBotMatchRows(difficulty, "");
}

ListItems ChooseOffers(ListItems offered, int rowsTaken, int sessionNumber) {
    const size_t freeRows = size_t(std::max(0, maxRows - rowsTaken));
    ShuffleSeeded(offered, sessionNumber);
    if (offered.size() < freeRows && OnlineMatches() && Feature::IsUnlocked(game::KnownETs::FeatureHighStakes))
        offered.push_back(std::make_shared<ChallengeMatchItemData>());
    offered.resize(std::min(offered.size(), freeRows));
    return offered;
}

void NewBotMatchLobbyItem::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&NewBotMatchLobbyItem::StyleSwitch, &NewBotMatchLobbyItem::difficultyIcon, &NewBotMatchLobbyItem::bodyText,
           &NewBotMatchLobbyItem::playerProfile, &NewBotMatchLobbyItem::OnClicked>();
}

void NewBotMatchLobbyItem::OnNewDataReceived() {
    const auto& row = DataAs<NewBotMatchItemData>();
    const auto size = row.matchDifficulty.empty() ? GameState::CurrentGameDifficulty() : row.matchDifficulty;
    SetDifficultyIcon(*difficultyIcon, size);
    bodyText->SetText(Loc::alize("match_at_once_body", {{"board", NameBoard(size)}}));
    StyleSwitch->SetState(row.ForceBotId ? "default_botid" : "default");
    if (row.ForceBotId) WrapErrors(playerProfile->InitAsOther(row.ForceBotId));
}

platform::DetachedTask<void> NewBotMatchLobbyItem::Play() {
    const auto row = DataAs<NewBotMatchItemData>();
    co_await Enqueue(game::CreateSetFlagCommand("match_of_the_day", 1));
    Stats::Count(StatsAction::tap_shortcut, {{StatsProp::type, "bot_match"}, {StatsProp::trigger, "lobby"}});
    NewMatch newMatch{.Source = "bot_match", .Options = {.difficulty = row.matchDifficulty, .forceBotMatch = true}};
    if (newMatch.Options.difficulty.empty()) newMatch.Options.difficulty = GameState::CurrentGameDifficulty();
    newMatch.Opponent = row.ForceBotId;
    co_await BeginAndOpen(*ServiceLocator::UI->ActiveScene(), std::move(newMatch));
}

void ChallengeOfTheDayLobbyItem::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&ChallengeOfTheDayLobbyItem::OnClicked>();
}

void ChallengeOfTheDayLobbyItem::OnClicked() {
    Stats::Count(StatsAction::tap_shortcut, {{StatsProp::type, "challenge_match"}, {StatsProp::trigger, "lobby"}});
    ServiceLocator::UI->ActiveScene()->ShowScreen(StakesTablesScreen());
}

} // namespace client
