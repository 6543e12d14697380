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

enum class WaitingFor { ForMove, ForLook, No };

WaitingFor WaitsFor(const Match& match) {
    if (match.IsInProgress()) return match.IsPractice || match.IsMyTurn() ? WaitingFor::ForMove : WaitingFor::No;
    const bool isNews = match.IsComplete() && !match.IsPractice && !match.Conceded && IsResultUnopened(match);
    return isNews ? WaitingFor::ForLook : WaitingFor::No;
}

std::vector<Match> FindOthers(const std::string& shown) {
    std::vector<Match> others = OnlineMatches() ? OnlineMatches()->FindPlayable() : std::vector<Match>();
    for (Match& match : PracticeStarter::FindAll()) others.push_back(std::move(match));
    std::erase_if(others, [&](const Match& match) { return match.UniqueId == shown; });
    return others;
}

} // namespace

void OtherMatches::Describe(platform::Description& d) {
    d.Optional<&OtherMatches::OtherMovesBadge, &OtherMatches::OtherMovesValue, &OtherMatches::BackToLobbyBtn>();
}

void OtherMatches::OnCreated() {
    Played().changed.Add(*this, &OtherMatches::PopulateOtherGamesBadge);
    if (ServiceLocator::Matches)
        ServiceLocator::Matches->OnMatchUpdated.Add(*this, [this](const Match&) { PopulateOtherGamesBadge(); });
}

std::string OtherMatches::Next() const {
    auto others = FindOthers(Played().Match().UniqueId);
    std::erase_if(others,
                  [](const Match& match) { return WaitsFor(match) == WaitingFor::No && !match.IsInProgress(); });
    const auto next = std::ranges::min_element(others, {}, [](const Match& match) {
        return std::tuple(WaitsFor(match) == WaitingFor::No, match.IsUnpaid(), match.IsPractice, match.LastMoveOn);
    });
    return next == others.end() ? "" : next->UniqueId;
}

bool OtherMatches::HasWaiting() const {
    return std::ranges::any_of(FindOthers(Played().Match().UniqueId),
                               [](const Match& match) { return WaitsFor(match) != WaitingFor::No; });
}

bool OtherMatches::IsWayOffered() const {
    const Match& match = Played().Match();
    if (!match.IsPractice || match.LocalType != game::LocalMatchType::Practice) return false;
    const bool isLearning =
        Played().IsInFTUEMatches() && GetExperimentVariant(ExperimentNames::CuratedFtueAdditions01) > 0;
    return !isLearning && GetExperimentVariant(ExperimentNames::FtueTweaks01) < 1; // that experiment offers a video
}

void OtherMatches::PopulateOtherGamesBadge() {
    if (!GameState::Player) return;
    const auto count = std::ranges::count(FindOthers(Played().Match().UniqueId), WaitingFor::ForMove, &WaitsFor);
    // Only when the card appears: a button that is added later might be tapped by mistake.
    if (const bool isDue = IsTurnCardDue(Played()); std::exchange(isCardDue, isDue) != isDue)
        SafeSetActive(BackToLobbyBtn, isDue && count > 0 && IsWayOffered());
    for (const auto& badge : OtherMovesBadge) badge->SetActive(count > 0);
    for (const auto& value : OtherMovesValue) value->SetText(FormatNumber(count));
    changed();
}

} // namespace client
