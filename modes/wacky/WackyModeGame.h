#pragma once

#include "platform/draw/Text.h"
#include "social/ranking/EventLeaderboardWidget.h"
#include "ui/BaseDialog.h"
#include "ui/Features.h"

namespace client {

/// The running mode's entry at home. The card and the row differ only in their layout.
class WackyModeLobbyItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    void OnClicked();

    platform::Ref<StateSwitch> stateSwitch; // named after the match format
    platform::Ref<TimeLeftLabel> timeLeft;
};

/// Shows the rules or the ranking of a mode. The match format selects the look.
class WackyModeDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> DisplayRules(std::string format);
    static platform::Task<bool> DisplayLeaderboard(std::string format);
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<EventLeaderboardWidget> leaderboardWidget;
    platform::Ref<TimeLeftLabel> timeLeft;
    platform::Ref<platform::Text> titleText;
    platform::Ref<platform::Node> over;
};

/// Begins a match by the current mode's rules, against a random player or a bot.
platform::DetachedTask<void> BeginWackyMatch(std::string source, bool againstComputer = false);

/// An event of a few days with special match rules and a ranking by points.
void RegisterWackyMode(Features& features);

} // namespace client
