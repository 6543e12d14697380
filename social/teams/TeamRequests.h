#pragma once

#include "platform/core/Task.h"
#include "ui/dialogs/ConfirmDialog.h"

namespace client {

/// Describes a request to the team service: its confirmation dialog, its loading screen and its error texts.
struct TeamRequestOptions {
    std::string Header, Body; // texts of the confirmation dialog; without a Header, there is no confirmation
    ConfirmDisposition Kind = ConfirmDisposition::Neutral;
    std::string LoadingText = {}; // text of the loading screen; if empty, there is no loading screen
    bool IsJoining = false;       // true for requests to join a team, for which some errors have different texts
};
/// Asks for confirmation, sends the request with `sendRequest`, and shows an error if that fails. Returns whether the
/// request has succeeded.
platform::Task<bool> ConfirmAndSendTeamRequest(TeamRequestOptions options,
                                               std::function<platform::Task<int>()> sendRequest);

/// Returns the text for an error code of the service.
std::string DescribeTeamError(int error, bool isJoining = false);

} // namespace client
