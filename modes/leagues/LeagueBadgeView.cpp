#include "modes/leagues/LeagueBadgeView.h"

#include "services/social/LeagueTier.h"
#include "ui/SafeSetExtensions.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace client {

namespace {

const std::string& IdOrFirstLeague(const std::string& leagueId) {
    static const std::string first = "Beginner1";
    return leagueId.empty() ? first : leagueId;
}

} // namespace

void LeagueBadgeView::Describe(platform::Description& d) {
    d.Bind<&LeagueBadgeView::Picture>();
    d.Optional<&LeagueBadgeView::Step>();
}

void LeagueBadgeView::Render(const std::string& leagueId) {
    const LeagueStep league(IdOrFirstLeague(leagueId));
    SafeSetSprite(Picture, "Art/Leagues/" + league.family);
    SafeSetText(Step, std::string(size_t(league.step), 'I'));
}

void LeagueTierListItem::Describe(platform::Description& d) {
    d.Bind<&LeagueTierListItem::Badge, &LeagueTierListItem::stateSwitch>();
    d.Optional<&LeagueTierListItem::NameLabel>();
}

void LeagueTierListItem::Render(const std::string& leagueId, int tierIndex, int myTierIndex) {
    Badge->Render(leagueId);
    SafeSetText(NameLabel, LeagueName(leagueId));
    stateSwitch->SetState(tierIndex > myTierIndex ? "next" : tierIndex < myTierIndex ? "prev" : "current");
}

std::string LeagueName(const std::string& leagueId) {
    return Loc::alize("leaguename_" + boost::to_lower_copy(IdOrFirstLeague(leagueId)));
}

} // namespace client
