#pragma once

#include "match/lobby/EndedMatches.h"
#include "platform/draw/Text.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class PlayerProfilePic;

// What the summary of ended matches is made of.

/// One board size, with the wins in a row that its matches leave.
class MatchEndTabButton : public platform::Component {
public:
    platform::Signal<const std::string&> clicked;
    /// Without matches there is nothing to see.
    void Setup(const std::string& difficulty, const EndedMatches::OfDifficulty* ended);
    void SetSelected(const std::string& difficulty) { ActiveState->SetActive(difficulty == TabName); }
    static void Describe(platform::Description& d);

private:
    void OnClicked() { clicked(TabName); }

    std::string TabName;
    platform::Ref<platform::Text> Label, streakText;
    platform::Ref<StateSwitch> mainStateSwitch; // won, lost, zero, empty
    platform::Ref<platform::Node> ActiveState;
};

struct MatchEndHeaderData : ListCellData {
    explicit MatchEndHeaderData(bool won) : won(won) {}
    bool won;
};
struct MatchEndCellData : ListCellData {
    client::Match Match;
    bool won = false, lastInList = false;
    int streak = 0; ///< with this match, or before it was lost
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
    platform::Ref<StateSwitch> mainStateSwitch;                    // won, lost
    platform::Ref<platform::Node> curStreakText, lostStreakBanner; // what the streak is now; it is at risk
};

/// One of the two who have played.
class MatchEndSide : public platform::Component {
public:
    /// None: the player himself.
    platform::Task<void> Setup(const Match& match, std::optional<std::int64_t> opponent, int streak);
    void ShowScore(int score);
    static void Describe(platform::Description& d);

private:
    platform::Ref<PlayerProfilePic> playerProfile;
    platform::Ref<platform::Text> nameText, scoreText, winStreakText;
    platform::Ref<StateSwitch> stateSwitch;       // won, lost, conceded, expired
    platform::Ref<StateSwitch> streakStateSwitch; // won, lost, zero
};

class SingleMatchEnd : public platform::Component {
public:
    /// With the player's streak after it.
    platform::Task<void> Setup(Match match, int streak);
    static void Describe(platform::Description& d);

private:
    platform::Ref<MatchEndSide> player, opponent;
};

} // namespace client
