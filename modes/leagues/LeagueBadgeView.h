#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class LeagueBadgeView : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Render(const std::string& leagueId);

private:
    platform::Ref<platform::Image> Picture;
    platform::Ref<platform::Text> Step;
};

/// One league in the list of leagues: the player's own, a higher or a lower one.
class LeagueTierListItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Shows league `leagueId`. `tierIndex` is its position in the list of leagues, `myTierIndex` that of the player's
    /// league.
    void Render(const std::string& leagueId, int tierIndex, int myTierIndex);

private:
    platform::Ref<LeagueBadgeView> Badge;
    platform::Ref<platform::Text> NameLabel;
    platform::Ref<StateSwitch> stateSwitch; // states: "next", "current" or "prev"
};

/// Returns a name such as "Beginner II". An empty id stands for the first league.
std::string LeagueName(const std::string& leagueId);

} // namespace client
