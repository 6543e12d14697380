#pragma once

namespace platform {

/// Whether the date goes on with the main loop's clock instead of the machine's, so that tests reach tomorrow.
void SetDateFollowsMainLoop(bool follows);

} // namespace platform
