#pragma once

#include "platform/draw/DrawList.h"

struct SDL_Window;

namespace platform {

class Renderer;

/// Renders the current screen to a bitmap; this needs no window. The bitmap is `width` pixels wide; 0 stands for the
/// width of the game's screen.
std::shared_ptr<Bitmap> TakePicture(int width = 0);

/// Returns where to reopen a window on the display where it was closed; none if that display is gone or too small.
std::optional<Rect> FindReopenBounds(const Rect& last, const std::vector<Rect>& displays);

/// The game's window. It opens with its last position and size. With `keepsShape`, it opens with the aspect ratio of
/// the device's screen instead.
class Window {
public:
    /// Maximum time for which a frame waits until its pictures are rasterised. The first frame waits for all of them.
    static constexpr std::chrono::milliseconds rasterBudget{3};

    Window(const char* title, bool keepsShape);
    ~Window();

    /// Draws the scene, unless it looks the same as in the last call.
    void Draw();
    void FitScreen();
    /// Converts a position in the window, as the mouse reports it, to points of the game's screen, counted from the
    /// lower left corner.
    Vec2 ToScreen(Vec2 inWindow) const;
    Vec2 Size() const; // in the same unit as mouse positions
    /// Raises the window above all others, even if it was minimised.
    void BringForward();
    /// Makes the next Draw update the window, even if the scene has not changed. Necessary after the window was
    /// uncovered or resized.
    void Redraw() { drawnList.Clear(); }

private:
    SDL_Window* window;
    std::unique_ptr<Renderer> renderer;
    DrawList list, drawnList;
    float maxAspectRatio; // maximum width divided by height
    bool keepsShape, hasDrawn = false;
};

} // namespace platform
