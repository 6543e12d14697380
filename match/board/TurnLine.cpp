#include "match/board/TurnLine.h"

#include "app/util/Culture.h"
#include "match/board/QuibbletsScoreDisplay.h"
#include "match/rules/BoardThemes.h"
#include "platform/motion/Move.h"
#include "ui/Loc.h"

namespace client {

using namespace platform;

namespace {

std::string LabelOf(const game::TurnReason& reason) {
    const auto text = [](const char* key) { return Loc::alize(game::General, key); };
    switch (reason.kind) {
    case game::TurnReason::Letters: return text("turn_reason_letters");
    case game::TurnReason::Word: return ToUpper(reason.word);
    case game::TurnReason::Words: return text("turn_reason_words");
    case game::TurnReason::Multiplier: {
        const std::set<int> factors(reason.factors.begin(), reason.factors.end());
        return Loc::alize(game::General, "turn_reason_multiplier",
                          {{"factor", fmt::format("{}", fmt::join(factors, " ×"))}});
    }
    case game::TurnReason::Bonus: return text("end_turn_bonus_label");
    case game::TurnReason::Wheel: return text("turn_reason_wheel");
    case game::TurnReason::Perfect: return text("turn_reason_perfect");
    case game::TurnReason::Wrong: break; // AddWrongLetters() sets the text
    }
    return {};
}

/// Returns the points as text, such as "+14". If several multipliers have earned the points, lists the share of each:
/// "+14 +14" for two x2 cells.
std::string PointsOf(const game::TurnReason& reason) {
    if (!reason.points) return "";
    int totalWeight = 0;
    for (const int factor : reason.factors) totalWeight += factor - 1;
    if (reason.factors.size() < 2 || totalWeight < 1 || reason.points % totalWeight)
        return "+" + FormatNumber(reason.points);
    std::string pointList;
    for (const int factor : reason.factors)
        pointList += (pointList.empty() ? "+" : " +") + FormatNumber(reason.points / totalWeight * (factor - 1));
    return pointList;
}

} // namespace

void TurnLine::Describe(Description& d) {
    d.Bind<&TurnLine::TurnReasonsLine, &TurnLine::TurnLinePicture, &TurnLine::TurnSumPill, &TurnLine::TurnSum,
           &TurnLine::NoReason, &TurnLine::Reasons, &TurnLine::ReasonLabels, &TurnLine::ReasonPoints>();
    d.Optional<&TurnLine::myPill, &TurnLine::theirPill, &TurnLine::myText, &TurnLine::theirText>();
}

void TurnLine::Begin(std::int64_t player) {
    const bool isMine = player == Model().MyPlayerId();
    Part<QuibbletsScoreDisplay>().ShowPicture(*TurnLinePicture, isMine);
    TurnSumPill->SetColour(isMine ? myPill : theirPill);
    TurnSum->SetColour(isMine ? myText : theirText);
    for (const auto& reason : Reasons) reason->SetActive(false);
    NoReason->node->SetActive(false);
    TurnReasonsLine->SetActive(true);
    TurnSumPill->node->SetActive(true);
    shownReasons.clear();
    sum = 0;
    ShowSum();
}

void TurnLine::ShowSum() { TurnSum->SetText(FormatNumber(sum)); }

void TurnLine::AddReason(const game::TurnReason& reason) {
    sum += reason.points;
    ShowSum();
    StopTweens(*TurnSumPill->node);
    TurnSumPill->node->SetScale(1);
    PunchScale(*TurnSumPill->node, {.2f, .2f, 0}, Seconds(.25), {2, 1});
    const size_t index = game::MergeReason(shownReasons, reason);
    // Lightens the theme's colour, since some theme colours are too dark to read on the line.
    const auto theme = shownReasons[index].isThemed ? FindBoardTheme(Model().State().theme()) : std::nullopt;
    ShowReason(index, LabelOf(shownReasons[index]), PointsOf(shownReasons[index]),
               theme ? Mix(theme->Colour, white, .5) : white);
}

void TurnLine::ShowReason(size_t index, const std::string& label, const std::string& points, const Colour& colour) {
    if (index >= Reasons.size()) return; // the line has no room for this reason; the sum still includes its points
    ReasonLabels[index]->SetText(label);
    ReasonLabels[index]->SetColour(colour);
    ReasonPoints[index]->SetText(points);
    Reasons[index]->SetActive(true);
    Reasons[index]->SetScale(.6f);
    ScaleTo(*Reasons[index], 1, {Seconds(.25), Ease::OutBack});
}

void TurnLine::AddWrongLetters(int letters) {
    if (letters < 1) return;
    shownReasons.push_back({.kind = game::TurnReason::Wrong});
    ShowReason(shownReasons.size() - 1,
               Loc::alize(game::General, "turn_reason_wrong", {{"letters", std::to_string(letters)}}), "");
}

void TurnLine::ShowNoPoints() { NoReason->node->SetActive(true); }

void TurnLine::Show(const game::QuibbletTurn& turn, int wrongLetters) {
    Begin(turn.player_id());
    const auto endTime = game::ToTime(turn.turn_finished_on());
    if (wrongLetters > 0 || wrongLettersOfTurn.first != endTime) wrongLettersOfTurn = {endTime, wrongLetters};
    AddWrongLetters(wrongLettersOfTurn.second);
    const auto reasons = game::ReasonsOf(turn);
    for (const auto& reason : reasons)
        if (reason.points > 0) AddReason(reason);
    if (shownReasons.empty()) ShowNoPoints();
    StopTweensWithin(*TurnReasonsLine);
    for (const auto& reason : Reasons) reason->SetScale(1);
    TurnSumPill->node->SetScale(1);
}

} // namespace client
