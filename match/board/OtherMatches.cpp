#include "match/board/OtherMatches.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/practice/PracticeStarter.h"
#include "match/records/MatchResult.h"
#include "match/turn/TurnCard.h"
#include "state/experiments/ExperimentManager.h"
#include "state/LivePlayer.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {

enum class PendingAction { Move, ViewResult, None };

PendingAction PendingActionOf(const Match& match) {
    if (match.IsInProgress()) return match.IsPractice || match.IsMyTurn() ? PendingAction::Move : PendingAction::None;
    const bool isUnseenResult = match.IsComplete() && !match.IsPractice && !match.Conceded && IsResultUnrecorded(match);
    return isUnseenResult ? PendingAction::ViewResult : PendingAction::None;
}

std::vector<Match> FindMatchesExcept(const std::string& excludedMatchId) {
    std::vector<Match> otherMatches = OnlineMatches() ? OnlineMatches()->FindPlayable() : std::vector<Match>();
    for (Match& match : PracticeStarter::FindAll()) otherMatches.push_back(std::move(match));
    std::erase_if(otherMatches, [&](const Match& match) { return match.UniqueId == excludedMatchId; });
    return otherMatches;
}

} // namespace

void OtherMatches::Describe(platform::Description& d) {
    d.Optional<&OtherMatches::OtherMovesBadge, &OtherMatches::OtherMovesValue, &OtherMatches::BackToLobbyBtn>();
}

void OtherMatches::OnCreated() {
    Model().changed.Add(*this, &OtherMatches::PopulateOtherGamesBadge);
    if (ServiceLocator::Matches)
        ServiceLocator::Matches->OnMatchUpdated.Add(*this, [this](const Match&) { PopulateOtherGamesBadge(); });
}

std::string OtherMatches::NextMatchId() const {
    auto otherMatches = FindMatchesExcept(Model().Match().UniqueId);
    std::erase_if(otherMatches, [](const Match& match) {
        return PendingActionOf(match) == PendingAction::None && !match.IsInProgress();
    });
    const auto nextMatch = std::ranges::min_element(otherMatches, {}, [](const Match& match) {
        return std::tuple(PendingActionOf(match) == PendingAction::None, match.IsUnpaid(), match.IsPractice,
                          match.LastMoveOn);
    });
    return nextMatch == otherMatches.end() ? "" : nextMatch->UniqueId;
}

bool OtherMatches::HasPendingMatch() const {
    return std::ranges::any_of(FindMatchesExcept(Model().Match().UniqueId),
                               [](const Match& match) { return PendingActionOf(match) != PendingAction::None; });
}

bool OtherMatches::IsLobbyButtonAllowed() const {
    const Match& match = Model().Match();
    if (!match.IsPractice || match.LocalType != game::LocalMatchType::Practice) return false;
    const bool isNewcomer =
        Model().IsInFTUEMatches() && GetExperimentVariant(ExperimentNames::CuratedFtueAdditions01) > 0;
    // In the experiment FtueTweaks01, the card "Your turn!" has a button for a video in place of the lobby button.
    return !isNewcomer && GetExperimentVariant(ExperimentNames::FtueTweaks01) < 1;
}

void OtherMatches::PopulateOtherGamesBadge() {
    if (!GameState::Player) return;
    const auto count =
        std::ranges::count(FindMatchesExcept(Model().Match().UniqueId), PendingAction::Move, &PendingActionOf);
    // Shows or hides the button only when the card "Your turn!" opens or closes. If the button appeared while the card
    // is open, the player might tap it by mistake.
    if (const bool isDue = IsTurnCardDue(Model()); std::exchange(isCardDue, isDue) != isDue)
        SafeSetActive(BackToLobbyBtn, isDue && count > 0 && IsLobbyButtonAllowed());
    for (const auto& badge : OtherMovesBadge) badge->SetActive(count > 0);
    for (const auto& value : OtherMovesValue) value->SetText(FormatNumber(count));
    changed();
}

} // namespace client
