#pragma once

#include "platform/draw/DrawList.h"

struct SDL_Window;

namespace platform {

class Renderer;

/// Renders the current screen without a window, `width` pixels wide; 0 for the width of the game's screen.
std::shared_ptr<Bitmap> TakePicture(int width = 0);

/// Returns where to reopen a window on the display where it was closed; none if that display is gone or too small.
std::optional<Rect> FindReopenBounds(const Rect& last, const std::vector<Rect>& displays);

/// The game's window, which opens where it was last closed unless `keepsShape` is set.
class Window {
public:
    /// Maximum time for which a frame waits until its pictures are rasterised.
    static constexpr std::chrono::milliseconds rasterBudget{3};

    Window(const char* title, bool keepsShape);
    ~Window();

    /// Draws the scene; costs next to nothing if it has not changed.
    void Draw();
    void FitScreen();
    /// Converts a position in the window, as the mouse reports it, to points of the game's screen, counted from the
    /// lower left corner.
    Vec2 ToScreen(Vec2 inWindow) const;
    Vec2 Size() const; // in the same unit as mouse positions
    /// Raises the window above all others, even if it was minimised.
    void BringForward();
    /// Call this after the window was uncovered or resized, since Draw skips a scene that has not changed.
    void Redraw() { drawnList.Clear(); }

private:
    SDL_Window* window;
    std::unique_ptr<Renderer> renderer;
    DrawList list, drawnList;
    float maxAspectRatio; // maximum width, as a share of the height
    bool keepsShape, hasDrawn = false;
};

} // namespace platform
