#include "platform/draw/Window.h"

#include "platform/draw/Painter.h"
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

Window::Window(const char* title) {
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        throw std::runtime_error(fmt::format("there is no display: {}", SDL_GetError()));
    const Vec2 screen = Engine::Get().ScreenSize();
    SDL_Rect room{0, 0, 1280, 720};
    SDL_GetDisplayUsableBounds(0, &room);
    constexpr float frame = .92f; // leaves room for the window's title
    const Vec2 size = screen * std::min({1.f, room.w * frame / screen.x, room.h * frame / screen.y});
    window = SDL_CreateWindow(title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(size.x), int(size.y),
                              SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window) throw std::runtime_error(fmt::format("no window can be opened: {}", SDL_GetError()));
    SDL_SetWindowMinimumSize(window, 240, 320);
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
    if (size.x > 0 && size.y > 0) Engine::Get().SetScreenSize({size.x / size.y * height, height});
}

void Window::Draw() {
    const Vec2 screen = Engine::Get().ScreenSize(), size = renderer->Size();
    const float scale = std::min(size.x / screen.x, size.y / screen.y);
    Painter().PaintScene(list, std::max(1, int(screen.x * scale)));
    if (list == last) return;
    renderer->Draw(list);
    std::swap(list, last);
}

Vec2 Window::ToScreen(Vec2 inWindow) const {
    int width, height;
    SDL_GetWindowSize(window, &width, &height);
    const Vec2 screen = Engine::Get().ScreenSize();
    const float scale = std::min(width / screen.x, height / screen.y);
    const Vec2 margin{(width - screen.x * scale) / 2, (height - screen.y * scale) / 2};
    return {(inWindow.x - margin.x) / scale, screen.y - (inWindow.y - margin.y) / scale};
}

} // namespace platform
