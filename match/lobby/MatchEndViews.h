#pragma once

#include "match/lobby/EndedMatches.h"
#include "platform/draw/Text.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class PlayerProfilePic;

// The tabs, rows and player columns of MatchEndSummaryDialog.

class MatchEndTabButton : public platform::Component {
public:
    platform::Signal<const std::string&> clicked;
    /// Shows the name of the difficulty and the player's win streak. `ended` contains the matches of this difficulty
    /// that ended while the player was away. If there are none, it is null, and the tab is disabled.
    void Setup(const std::string& difficulty, const EndedMatches::DifficultyResults* ended);
    void SetSelected(const std::string& difficulty) { ActiveState->SetActive(difficulty == TabName); }
    static void Describe(platform::Description& d);

private:
    void OnClicked() { clicked(TabName); }

    std::string TabName;
    platform::Ref<platform::Text> Label, streakText;
    platform::Ref<StateSwitch> mainStateSwitch; // "won", "lost", "zero" (no streak), "empty" (no results)
    platform::Ref<platform::Node> ActiveState;
};

struct MatchEndHeaderData : ListCellData {
    explicit MatchEndHeaderData(bool won) : won(won) {}
    bool won;
};
struct MatchEndCellData : ListCellData {
    client::Match Match;
    bool won = false, lastInList = false;
    int streak = 0; ///< for a won match, the win streak after it; for a lost one, the streak before it
};

class MatchEndHeader : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    platform::Ref<platform::Text> HeaderText;
};

class MatchEndListItem : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    platform::Task<void> Setup();

    platform::Ref<PlayerProfilePic> profilePic;
    platform::Ref<platform::Text> nameText, matchText, streakText;
    platform::Ref<StateSwitch> mainStateSwitch; // states: won, lost
    /// The caption of the current streak, and the banner for a streak that this defeat has ended.
    platform::Ref<platform::Node> curStreakText, lostStreakBanner;
};

/// One of the two players in the summary of a single match.
class MatchEndSide : public platform::Component {
public:
    /// Shows the opponent with the id `opponentId`; without an id, shows the local player.
    platform::Task<void> Setup(const Match& match, std::optional<std::int64_t> opponentId, int streak);
    void ShowScore(int score);
    static void Describe(platform::Description& d);

private:
    platform::Ref<PlayerProfilePic> playerProfile;
    platform::Ref<platform::Text> nameText, scoreText, winStreakText;
    platform::Ref<StateSwitch> stateSwitch;       // states: won, lost, conceded, expired
    platform::Ref<StateSwitch> streakStateSwitch; // states: won, lost, zero
};

class SingleMatchEnd : public platform::Component {
public:
    /// Shows the result of the match. `streak` is the player's win streak, including this match. If the match was lost,
    /// it is the streak that has ended.
    platform::Task<void> Setup(Match match, int streak);
    static void Describe(platform::Description& d);

private:
    platform::Ref<MatchEndSide> player, opponent;
};

} // namespace client
