#pragma once

#include "platform/core/Task.h"
#include "ui/dialogs/ConfirmDialog.h"

namespace client {

/// A request to the team service, with its confirmation, its loading screen and the texts of its errors.
struct TeamStep {
    std::string Header, Body; // texts of the confirmation; empty: none
    ConfirmDisposition Kind = ConfirmDisposition::Neutral;
    std::string LoadingText = {}; // the text of the loading screen; empty: none
    bool IsJoining = false;       // for requests to join a team: some errors have other texts
};
/// Returns whether the step has succeeded.
platform::Task<bool> RunTeamStep(TeamStep step, std::function<platform::Task<int>()> call);

/// Returns the text for an error code of the service.
std::string DescribeTeamError(int error, bool isJoining = false);

} // namespace client
