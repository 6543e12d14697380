#pragma once

struct SDL_Window;

namespace platform {

/// The window manager leads the player to it, also from another desktop. False where the desktop is of another kind.
bool ActivateX11(SDL_Window* window);

} // namespace platform
