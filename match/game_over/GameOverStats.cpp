#include "match/game_over/GameOverStats.h"
#include "platform/scene/Description.h"

#include "app/util/Culture.h"
#include "platform/core/Log.h"
#include "platform/motion/Move.h"
#include "social/profile/PlayerStatsGenerator.h"
#include "ui/Loc.h"

namespace client {

using platform::Seconds;

namespace {
const platform::Log statsLog("client.GameOverOverlay");

} // namespace

void GameOverStatsListItem::Describe(platform::Description& d) {
    using Item = GameOverStatsListItem;
    d.Bind<&Item::descriptionText, &Item::playerAmountText, &Item::opponentAmountText, &Item::playerBkg,
           &Item::opponentBkg, &Item::normalBkgColor, &Item::highlightedBkgColor>();
}

void GameOverStatsListItem::Show(const std::string& description, const std::string& mine, const std::string& theirs) {
    descriptionText->SetText(description);
    playerAmountText->SetText(mine);
    opponentAmountText->SetText(theirs);
}

void GameOverStatsListItem::Highlight(bool isPlayer) {
    playerBkg->SetColour(isPlayer ? highlightedBkgColor : normalBkgColor);
    opponentBkg->SetColour(isPlayer ? normalBkgColor : highlightedBkgColor);
}

void GameOverStats::Describe(platform::Description& d) {
    d.Bind<&GameOverStats::listItemContainer, &GameOverStats::listItemTemplate, &GameOverStats::statsContainer,
           &GameOverStats::toggle, &GameOverStats::collapsedHeader, &GameOverStats::expandedHeader,
           &GameOverStats::OnGameStatsClicked>();
}

void GameOverStats::Show(const MatchResult& result) {
    for (const auto& row : std::exchange(rows, {})) DestroyNow(row);
    AddRows(result);
    toggle->SetActive(!result.Match.IsPractice);
    Expand(result.Match.IsPractice, false);
}

GameOverStatsListItem& GameOverStats::AddGameStat(const char* textKey, const std::string& mine,
                                                  const std::string& theirs) {
    auto& node = platform::Copy(*listItemTemplate->node, &*listItemContainer);
    node.SetActive(true);
    rows.emplace_back(node);
    auto& item = *node.Get<GameOverStatsListItem>();
    item.Show(Loc::alize(game::Embedded, textKey), mine, theirs);
    return item;
}

void GameOverStats::SetELOScore(const MatchResult& result) {
    const Match& match = result.Match;
    const MatchOutcome* outcome = match.GetOutcome(result.Outcome == MatchEnding::Draw   ? 0
                                                   : result.Outcome == MatchEnding::Lost ? result.OpponentId
                                                                                         : match.MyPlayerId);
    if (!outcome) return;
    const auto mine = outcome->find(match.MyPlayerId), theirs = outcome->find(result.OpponentId);
    if (mine == outcome->end()) return statsLog.Error("Missing my result {}", match.MyPlayerId);
    if (theirs == outcome->end()) return statsLog.Error("Missing their result {}", result.OpponentId);
    const auto rating = [](const MatchOutcomePerPlayer& performance) {
        return FormatNumber(performance.BaseScore + performance.Delta);
    };
    AddGameStat("stats_quibbletsscore", rating(mine->second), rating(theirs->second));
}

void GameOverStats::AddRows(const MatchResult& result) {
    if (!result.Match.IsPractice) SetELOScore(result);
    using Performance = game::MatchCompletionPerformance;
    const auto perTurn = [](const Performance& performance) {
        return performance.turns_submitted()
                   ? float(performance.total_letters_completed()) / float(performance.turns_submitted())
                   : 0;
    };
    struct Row {
        const char* key;
        std::function<float(const Performance&)> value;
        bool hasDecimals = false;
    };
    const Row rowTypes[] = {{"stats_bestturn", &Performance::best_turn},
                            {"stats_lettersplaced", &Performance::total_letters_completed},
                            {"stats_wordscompleted", &Performance::total_words_completed},
                            {"stats_bonussquares", &Performance::total_bonus_squares},
                            {"stats_perfectturns", &Performance::perfect_turns_submitted},
                            {"stats_averagelettersperturn", perTurn, true}};
    for (const auto& row : rowTypes) {
        const float mine = row.value(result.MyPerformance), theirs = row.value(result.OpponentPerformance);
        const auto format = [&](float value) {
            return row.hasDecimals ? FormatTenths(value) : FormatNumber(std::int64_t(value));
        };
        auto& item = AddGameStat(row.key, format(mine), format(theirs));
        if (mine > theirs) item.SetPlayerHighlighted();
        if (theirs > mine) item.SetOpponentHighlighted();
    }
}

void GameOverStats::Expand(bool expanded, bool animated) {
    isExpanded = expanded;
    collapsedHeader->SetActive(!expanded);
    expandedHeader->SetActive(expanded);
    statsContainer->node->SetActive(expanded);
    if (!expanded) return;
    statsContainer->opacity = animated ? 0 : 1;
    FadeTo(*statsContainer, 1, {Seconds(animated ? .25 : 0)});
}

} // namespace client
