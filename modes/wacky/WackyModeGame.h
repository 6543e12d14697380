#pragma once

#include "platform/draw/Text.h"
#include "social/ranking/EventLeaderboardWidget.h"
#include "ui/BaseDialog.h"
#include "ui/Features.h"

namespace client {

/// The mode that runs, among the cards or the matches: they differ in their layout only.
class WackyModeLobbyItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    void OnClicked();

    platform::Ref<StateSwitch> stateSwitch; // the format of its matches
    platform::Ref<TimeLeftLabel> timeLeft;
};

/// The rules of a mode, or its ranking: the format of its matches says how it looks.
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

/// A new match by the rules that hold now, against whoever is there or against a computer.
platform::Errand<void> BeginWackyMatch(std::string source, bool againstComputer = false);

/// For a few days matches are played by odd rules, and who has most points wins.
void RegisterWackyMode(Features& features);

} // namespace client
