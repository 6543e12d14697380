#include "platform/draw/Window.h"

#include "platform/draw/Painter.h"
#include "platform/draw/Pictures.h"
#include "platform/draw/Renderer.h"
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

namespace {

void SetIcon(SDL_Window* window) {
    const auto icon = PictureOrBox("Art/Boot/Icon")->At(1);
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint32_t*>(icon->Pixels().data()), icon->Width(),
                                           icon->Height(), 32, icon->Width() * 4, SDL_PIXELFORMAT_ARGB8888);
    SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}

} // namespace

Window::Window(const char* title) {
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        throw std::runtime_error(fmt::format("there is no display: {}", SDL_GetError()));
    // SDL's last resort draws where nobody can see it.
    if (SDL_GetCurrentVideoDriver() == std::string_view("offscreen") && !SDL_getenv("SDL_VIDEODRIVER"))
        throw std::runtime_error("there is no display to open a window on; --headless and --shot need none");
    const Vec2 screen = Engine::Get().ScreenSize();
    widest = screen.x / screen.y;
    SDL_Rect room{0, 0, 1280, 720};
    SDL_GetDisplayUsableBounds(0, &room);
    constexpr float frame = .92f; // leaves room for the window's title
    const Vec2 size = screen * std::min({1.f, room.w * frame / screen.x, room.h * frame / screen.y});
    window = SDL_CreateWindow(title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(size.x), int(size.y),
                              SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window) throw std::runtime_error(fmt::format("no window can be opened: {}", SDL_GetError()));
    SDL_SetWindowMinimumSize(window, 240, 320);
    SetIcon(window);
    renderer = std::make_unique<Renderer>(window);
}

Window::~Window() {
    renderer.reset();
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::FitScreen() {
    const Vec2 size = renderer->Size();
    const float height = Engine::Get().ScreenSize().y;
    if (size.x > 0 && size.y > 0) Engine::Get().SetScreenSize({std::min(size.x / size.y, widest) * height, height});
}

void Window::Draw() {
    const Vec2 screen = Engine::Get().ScreenSize(), size = renderer->Size();
    const float scale = std::min(size.x / screen.x, size.y / screen.y);
    Painter().PaintScene(list, std::max(1, int(screen.x * scale)));
    if (list == last) return;
    renderer->Draw(list);
    std::swap(list, last);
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
