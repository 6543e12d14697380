#include "ui/dialogs/MatchStartFailure.h"

#include "ui/dialogs/AlertDialog.h"
#include "ui/Loc.h"

namespace client {

platform::Task<bool> ShowMatchStartFailure() {
    return AlertDialog::DisplayFailure(Loc::alize(game::General, "create_match_error_generic_header"),
                                       Loc::alize(game::General, "create_match_error_generic_body"));
}

} // namespace client
