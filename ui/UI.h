#pragma once

namespace client {

/// Makes the classes and layouts of the UI framework known to the engine.
void RegisterUI();

} // namespace client
