#pragma once

#include "platform/draw/Text.h"
#include "social/ranking/EventLeaderboardWidget.h"
#include "ui/BaseDialog.h"
#include "ui/Features.h"

namespace client {

/// Shows the current wacky mode on the home screen. The card and the row in the match list both use this class, with
/// different layouts.
class WackyModeLobbyItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    void OnClicked();

    platform::Ref<StateSwitch> stateSwitch; // each state is named after a match format
    platform::Ref<TimeLeftLabel> timeLeft;
};

/// Shows the rules or the ranking of a mode with special rules. The match format determines the dialog's look.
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
    platform::Ref<platform::Node> over; // shown after the mode has ended
};

/// Starts a match with the special rules of the running mode, against a random player or a bot.
platform::DetachedTask<void> BeginWackyMatch(std::string source, bool againstComputer = false);

/// Registers the wacky mode: events of a few days, with special match rules and a ranking by points.
void RegisterWackyMode(Features& features);

} // namespace client
