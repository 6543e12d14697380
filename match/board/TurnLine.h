#pragma once

#include "match/rules/TurnReasons.h"
#include "match/turn/BoardPart.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "social/profile/PlayerProfilePic.h"

namespace client {

/// One line between the board and the tray: whose the last turn was, what it has brought and why. It stays until the
/// next turn is counted, for both players alike.
class TurnLine : public BoardPart {
public:
    void Clear() { TurnReasonsLine->SetActive(false); }
    /// Counts up: first nothing, then one reason after another.
    void Begin(std::int64_t player);
    void Add(const game::TurnReason& reason);
    /// Why so many of his letters come back to him.
    void AddWrong(int letters);
    /// The turn has brought nothing.
    void AddNothing();
    /// Letters that were wrong stand in no turn: they are told once, and shown with that turn from then on.
    void Show(const game::QuibbletTurn& turn, int wrongLetters = 0);
    platform::Vec3 Middle() const { return TurnReasonsLine->WorldPosition(); }
    /// Where points fly that are still to be added.
    platform::Ref<platform::Node> SumMarker() const { return TurnSumPill->node; }

    static void Describe(platform::Description& d);

private:
    void ShowSum();
    void ShowReason(size_t place, const std::string& label, const std::string& points,
                    const platform::Colour& colour = platform::white);

    platform::Ref<platform::Node> TurnReasonsLine;
    platform::Ref<PlayerProfilePic> TurnLinePicture;
    platform::Ref<platform::Image> TurnSumPill;
    platform::Ref<platform::Text> TurnSum, NoReason;
    std::vector<platform::Ref<platform::Node>> Reasons;
    std::vector<platform::Ref<platform::Text>> ReasonLabels, ReasonPoints; // one in each
    platform::Colour myPill, theirPill, myText, theirText;
    std::vector<game::TurnReason> told;
    int sum = 0;
    std::pair<platform::Time, int> wrong; // of the turn that ended then
};

} // namespace client
