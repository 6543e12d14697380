#include "modes/leagues/LeagueBadgeView.h"

#include "ui/SafeSetExtensions.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace client {

namespace {

/// "Rookie2" is the second step of the rookies. The first one may go without its number.
struct LeagueParts {
    std::string family, step;
    explicit LeagueParts(const std::string& id) : family(id.substr(0, id.find_first_of("0123456789"))) {
        const std::string number = id.substr(family.size());
        const bool hasSteps = family != "Champion";
        step = !hasSteps ? "" : number == "2" ? "II" : number == "3" ? "III" : "I";
    }
};

const std::string& OrFirst(const std::string& leagueId) {
    static const std::string first = "Beginner1";
    return leagueId.empty() ? first : leagueId;
}

} // namespace

void LeagueBadgeView::Describe(platform::Description& d) {
    d.Bind<&LeagueBadgeView::Picture>();
    d.Optional<&LeagueBadgeView::Step>();
}

void LeagueBadgeView::Render(const std::string& leagueId) {
    const LeagueParts parts(OrFirst(leagueId));
    SafeSetSprite(Picture, "Art/Leagues/" + parts.family);
    SafeSetText(Step, parts.step);
}

void LeagueTierListItem::Describe(platform::Description& d) {
    d.Bind<&LeagueTierListItem::Badge, &LeagueTierListItem::stateSwitch>();
    d.Optional<&LeagueTierListItem::NameLabel>();
}

void LeagueTierListItem::Render(const std::string& leagueId, int place, int myPlace) {
    Badge->Render(leagueId);
    SafeSetText(NameLabel, LeagueName(leagueId));
    stateSwitch->SetState(place > myPlace ? "next" : place < myPlace ? "prev" : "current");
}

std::string LeagueName(const std::string& leagueId) {
    return Loc::alize("leaguename_" + boost::to_lower_copy(OrFirst(leagueId)));
}

} // namespace client
