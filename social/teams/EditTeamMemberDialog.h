#pragma once

#include "platform/draw/Text.h"
#include "services/social/PlayerProfile.h"
#include "services/social/teams/Team.h"
#include "ui/BaseDialog.h"

namespace client {

class PlayerProfilePic;

class EditTeamMemberDialog : public AnswerDialog<bool> {
public:
    static bool CanEdit(const TeamMember& member);
    static platform::Task<bool> Display(PlayerProfile profile);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnOpenStatsClicked();
    void OnMakeLeaderClicked() { WrapErrors(BeginMakeLeader()); }
    void OnKickPlayerClicked() { WrapErrors(BeginKickPlayer()); }
    platform::Task<void> BeginMakeLeader();
    platform::Task<void> BeginKickPlayer();

    platform::Ref<platform::Text> ScreenNameText, LevelLabel, WordsPlayedLabel, LastSeenLabel, ScoreText;
    platform::Ref<PlayerProfilePic> Picture;
    platform::Ref<platform::Node> MakeLeaderButton, KickButton;
    bool isBusy = false;
};

} // namespace client
