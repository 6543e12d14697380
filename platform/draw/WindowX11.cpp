#include "platform/draw/WindowX11.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <X11/Xatom.h>

namespace platform {

bool ActivateX11(SDL_Window* shown) {
    SDL_SysWMinfo system;
    SDL_VERSION(&system.version);
    if (!SDL_GetWindowWMInfo(shown, &system) || system.subsystem != SDL_SYSWM_X11) return false;
    Display* display = system.info.x11.display;
    const ::Window window = system.info.x11.window, root = XDefaultRootWindow(display);
    const auto sendMessage = [&](const char* what, ::Window subject, long value) {
        XEvent event{.xclient = {.type = ClientMessage, .window = subject, .format = 32, .data = {.l = {value}}}};
        event.xclient.message_type = XInternAtom(display, what, False);
        XSendEvent(display, root, False, SubstructureNotifyMask | SubstructureRedirectMask, &event);
    };
    Atom type;
    int format;
    unsigned long count = 0, rest;
    unsigned char* desktop = nullptr;
    XGetWindowProperty(display, window, XInternAtom(display, "_NET_WM_DESKTOP", False), 0, 1, False, XA_CARDINAL, &type,
                       &format, &count, &rest, &desktop);
    const auto number = count == 1 ? std::int32_t(*reinterpret_cast<long*>(desktop)) : -1;
    if (number >= 0) sendMessage("_NET_CURRENT_DESKTOP", root, number); // a window on all desktops has none
    if (desktop) XFree(desktop);
    constexpr long byThePlayer = 2;
    sendMessage("_NET_ACTIVE_WINDOW", window, byThePlayer);
    XFlush(display);
    return true;
}

} // namespace platform
