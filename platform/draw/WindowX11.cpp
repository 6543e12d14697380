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
    const auto sendMessage = [&](const char* messageType, ::Window target, long value) {
        XEvent event{.xclient = {.type = ClientMessage, .window = target, .format = 32, .data = {.l = {value}}}};
        event.xclient.message_type = XInternAtom(display, messageType, False);
        XSendEvent(display, root, False, SubstructureNotifyMask | SubstructureRedirectMask, &event);
    };
    Atom type;
    int format;
    unsigned long count = 0, rest;
    unsigned char* desktop = nullptr;
    XGetWindowProperty(display, window, XInternAtom(display, "_NET_WM_DESKTOP", False), 0, 1, False, XA_CARDINAL, &type,
                       &format, &count, &rest, &desktop);
    const auto desktopNumber = count == 1 ? std::int32_t(*reinterpret_cast<long*>(desktop)) : -1;
    // Switches to the desktop on which the window is. If the window is on all desktops, its desktop number is -1, and
    // no switch is needed.
    if (desktopNumber >= 0) sendMessage("_NET_CURRENT_DESKTOP", root, desktopNumber);
    if (desktop) XFree(desktop);
    constexpr long userAction = 2;
    sendMessage("_NET_ACTIVE_WINDOW", window, userAction);
    XFlush(display);
    return true;
}

} // namespace platform
