#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// Explains how the player earns points for the ranking.
class SurvivorModeLeaderboardHelpDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<platform::Text> LetterPoints, RoundPoints;
    std::vector<platform::Ref<platform::Text>> Places, LeaderboardPoints; // for each row: places and their points
};

} // namespace client
