#pragma once

#include "match/rules/TurnReasons.h"
#include "match/turn/BoardPart.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "social/profile/PlayerProfilePic.h"

namespace client {

/// A line that shows how the latest turn earned its points. It stays until the next turn is scored.
class TurnLine : public BoardPart {
public:
    void Clear() { TurnReasonsLine->SetActive(false); }
    /// Clears the line and shows 0 points for a new turn of this player. AddReason() then adds the reasons for the
    /// turn's points.
    void Begin(std::int64_t player);
    void AddReason(const game::TurnReason& reason);
    /// Adds an entry with the number of wrong letters. These letters return to the player's tray.
    void AddWrongLetters(int letters);
    /// Shows that the turn earned nothing.
    void ShowNoPoints();
    /// Shows all points of a turn, without animation. The number of wrong letters is remembered, so later calls for the
    /// same turn can omit it.
    void Show(const game::QuibbletTurn& turn, int wrongLetters = 0);
    platform::Vec3 Middle() const { return TurnReasonsLine->WorldPosition(); }
    /// Returns the node with the turn's sum, to which earned points fly.
    platform::Ref<platform::Node> SumNode() const { return TurnSumPill->node; }

    static void Describe(platform::Description& d);

private:
    void ShowSum();
    void ShowReason(size_t index, const std::string& label, const std::string& points,
                    const platform::Colour& colour = platform::white);

    platform::Ref<platform::Node> TurnReasonsLine;
    platform::Ref<PlayerProfilePic> TurnLinePicture;
    platform::Ref<platform::Image> TurnSumPill;
    platform::Ref<platform::Text> TurnSum, NoReason;
    std::vector<platform::Ref<platform::Node>> Reasons;
    std::vector<platform::Ref<platform::Text>> ReasonLabels, ReasonPoints; // the two texts in each of `Reasons`
    platform::Colour myPill, theirPill, myText, theirText;
    std::vector<game::TurnReason> shownReasons;
    int sum = 0;
    /// End time of the turn that was shown last, and its number of wrong letters.
    std::pair<platform::Time, int> wrongLettersOfTurn;
};

} // namespace client
