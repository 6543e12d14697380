#pragma once

#include "match/records/MatchResult.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Description.h"

namespace client {

/// A row with one statistic of both players.
class GameOverStatsListItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Show(const std::string& description, const std::string& mine, const std::string& theirs);
    void SetPlayerHighlighted() { Highlight(true); }
    void SetOpponentHighlighted() { Highlight(false); }

private:
    void Highlight(bool isPlayer);

    platform::Ref<platform::Text> descriptionText, playerAmountText, opponentAmountText;
    platform::Ref<platform::Image> playerBkg, opponentBkg;
    platform::Colour normalBkgColor, highlightedBkgColor;
};

/// A list of statistics of both players. A tap opens it; after practice matches it is open from the start.
class GameOverStats : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Show(const MatchResult& result);

private:
    void OnGameStatsClicked() { Expand(!isExpanded, true); }
    void Expand(bool expanded, bool animated);
    void AddRows(const MatchResult& result);
    /// Adds a row with the ratings that both players have after the match.
    void SetELOScore(const MatchResult& result);
    GameOverStatsListItem& AddGameStat(const char* textKey, const std::string& mine, const std::string& theirs);

    platform::Ref<platform::Node> listItemContainer;
    platform::Ref<platform::OpacityGroup> statsContainer;
    platform::Ref<GameOverStatsListItem> listItemTemplate;
    platform::Ref<platform::Node> toggle, collapsedHeader, expandedHeader;
    std::vector<platform::Ref<platform::Node>> rows;
    bool isExpanded = false;
};

} // namespace client
