#pragma once

struct SDL_Window;

namespace platform {

/// Asks the window manager to activate the window, even on another desktop. Returns false if this is not X11.
bool ActivateX11(SDL_Window* window);

} // namespace platform
