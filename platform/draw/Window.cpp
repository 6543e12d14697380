#include "platform/draw/Window.h"

#include "platform/devices/Devices.h"
#include "platform/draw/Painter.h"
#include "platform/draw/Pictures.h"
#include "platform/draw/RasterBudget.h"
#include "platform/draw/Renderer.h"
#include "platform/draw/WindowX11.h"
#include "platform/scene/Engine.h"

#include <SDL.h>

namespace platform {

std::shared_ptr<Bitmap> TakePicture(int width) {
    const Vec2 screen = Engine::Get().ScreenSize();
    if (width <= 0) width = int(screen.x);
    DrawList list;
    Painter().PaintScene(list, width);
    Renderer renderer(list.width, list.height);
    renderer.Draw(list);
    return renderer.Picture();
}

std::optional<Rect> FindReopenBounds(const Rect& last, const std::vector<Rect>& displays) {
    for (const Rect& display : displays) {
        const Rect visible = last.Intersection(display);
        if (visible.width < last.width / 2 || visible.height < last.height / 2)
            continue; // less than half of the width or height was on this display
        if (last.width > display.width || last.height > display.height) continue;
        return Rect{std::clamp(last.x, display.x, display.Right() - last.width),
                    std::clamp(last.y, display.y, display.Top() - last.height), last.width, last.height};
    }
    return {};
}

namespace {

void SetIcon(SDL_Window* window) {
    const auto icon = PictureOrPlaceholder("Art/Boot/Icon")->At(1);
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint32_t*>(icon->Pixels().data()), icon->Width(),
                                           icon->Height(), 32, icon->Width() * 4, SDL_PIXELFORMAT_ARGB8888);
    SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}

constexpr const char* boundsKey = "WindowPlace";

/// Returns the saved position and size of the window. If a part of it would be off its display, moves it onto the
/// display. Returns none if the display has no room for it.
std::optional<SDL_Rect> LoadBounds() {
    std::istringstream saved(Devices::Get().store.preferences.GetString(boundsKey));
    Rect last;
    float titleHeight = 0;
    if (!(saved >> last.x >> last.y >> last.width >> last.height)) return {};
    saved >> titleHeight;
    last.height += titleHeight;
    std::vector<Rect> displays;
    SDL_Rect display;
    for (int i = 0; i < SDL_GetNumVideoDisplays(); ++i)
        if (SDL_GetDisplayUsableBounds(i, &display) == 0)
            displays.emplace_back(float(display.x), float(display.y), float(display.w), float(display.h));
    const auto bounds = FindReopenBounds(last, displays);
    if (!bounds) return {};
    return SDL_Rect{int(bounds->x), int(bounds->y), int(bounds->width), int(bounds->height - titleHeight)};
}

void SaveBounds(SDL_Window* window) {
    if (SDL_GetWindowFlags(window) & (SDL_WINDOW_MAXIMIZED | SDL_WINDOW_MINIMIZED)) return;
    int x, y, width, height, top = 0, left = 0;
    SDL_GetWindowPosition(window, &x, &y);
    SDL_GetWindowSize(window, &width, &height);
    SDL_GetWindowBordersSize(window, &top, &left, nullptr, nullptr);
    // Does not save the bounds of a maximised window. SDL no longer reports a window as maximised after it was
    // minimised, so its size decides.
    SDL_Rect usableArea;
    if (SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &usableArea) == 0 && width >= usableArea.w &&
        height + top >= usableArea.h)
        return;
    auto& preferences = Devices::Get().store.preferences;
    preferences.SetString(boundsKey, fmt::format("{} {} {} {} {}", x - left, y - top, width, height, top));
    preferences.Save();
}

} // namespace

Window::Window(const char* title, bool keepsShape) : keepsShape(keepsShape) {
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        throw std::runtime_error(fmt::format("cannot open a display: {}", SDL_GetError()));
    // Without a display, SDL falls back to a driver that draws off screen.
    if (SDL_GetCurrentVideoDriver() == std::string_view("offscreen") && !SDL_getenv("SDL_VIDEODRIVER"))
        throw std::runtime_error("there is no display to open a window on; --headless and --shot need none");
    const Vec2 screen = Engine::Get().ScreenSize();
    constexpr float tabletAspectRatio = .75f;
    maxAspectRatio = std::max(tabletAspectRatio, screen.x / screen.y);
    SDL_Rect usableArea{0, 0, 1280, 720};
    SDL_GetDisplayUsableBounds(0, &usableArea);
    constexpr float maxDisplayShare = .92f; // leaves room for the window's title
    const Vec2 size =
        screen * std::min({1.f, usableArea.w * maxDisplayShare / screen.x, usableArea.h * maxDisplayShare / screen.y});
    // As long as no position is stored, the desktop chooses one, so that the windows of two running games do not cover
    // each other.
    const int anywhere = SDL_WINDOWPOS_UNDEFINED;
    const SDL_Rect fitting{anywhere, anywhere, int(size.x), int(size.y)};
    const SDL_Rect bounds = keepsShape ? fitting : LoadBounds().value_or(fitting);
    window = SDL_CreateWindow(title, bounds.x, bounds.y, bounds.w, bounds.h,
                              SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window) throw std::runtime_error(fmt::format("cannot open a window: {}", SDL_GetError()));
    SDL_SetWindowMinimumSize(window, 240, 320);
    SetIcon(window);
    renderer = std::make_unique<Renderer>(window);
    FitScreen();
}

Window::~Window() {
    if (!keepsShape) SaveBounds(window);
    renderer.reset();
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::FitScreen() {
    const Vec2 size = renderer->Size();
    const float height = Engine::Get().ScreenSize().y;
    if (size.x > 0 && size.y > 0)
        Engine::Get().SetScreenSize({std::min(size.x / size.y, maxAspectRatio) * height, height});
}

void Window::Draw() {
    const Vec2 screen = Engine::Get().ScreenSize(), size = renderer->Size();
    const float scale = std::min(size.x / screen.x, size.y / screen.y);
    {
        std::optional<RasterBudget> budget;
        // From the second frame on, a frame waits only briefly until its pictures are rasterised. The first frame waits
        // for all of them.
        if (std::exchange(hasDrawn, true)) budget.emplace(rasterBudget);
        Painter().PaintScene(list, std::max(1, int(screen.x * scale)));
    }
    if (list == drawnList) return;
    renderer->Draw(list);
    std::swap(list, drawnList);
}

void Window::BringForward() {
    // Uses X11 directly if possible. SDL would shrink a maximised window, and would wait for ever for a window on
    // another virtual desktop.
    if (ActivateX11(window)) return;
    SDL_RestoreWindow(window);
    SDL_RaiseWindow(window);
}

Vec2 Window::Size() const {
    int width, height;
    SDL_GetWindowSize(window, &width, &height);
    return {float(width), float(height)};
}

Vec2 Window::ToScreen(Vec2 inWindow) const {
    const Vec2 screen = Engine::Get().ScreenSize(), size = Size();
    const float scale = std::min(size.x / screen.x, size.y / screen.y);
    const Vec2 margin = (size - screen * scale) / 2;
    return {(inWindow.x - margin.x) / scale, screen.y - (inWindow.y - margin.y) / scale};
}

} // namespace platform
