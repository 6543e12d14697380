#pragma once

#include "platform/draw/DrawList.h"

struct SDL_Window;

namespace platform {

class Renderer;

/// What is on screen now, without a window; as wide as the reported screen unless told otherwise.
std::shared_ptr<Bitmap> TakePicture(int width = 0);

/// Where a window opens that stood here when it was closed, with its title: wholly on one display. Nowhere if none has
/// room for it any more.
std::optional<Rect> PlaceAgain(const Rect& last, const std::vector<Rect>& displays);

/// The game's window. At first it has the shape of the reported screen, in a size that the display has room for; later
/// it stands where the player has left it, unless that shape is wanted this time.
class Window {
public:
    /// So long a frame waits for drawings that are seen for the first time.
    static constexpr std::chrono::milliseconds drawingTime{3};

    Window(const char* title, bool keepsShape);
    ~Window();

    /// Draws the scene; costs next to nothing while that stays as it is.
    void Draw();
    /// The game sees a screen of the window's shape, after the player has given it another. In one
    /// that is wider than a tablet the sides stay black.
    void FitScreen();
    /// From a place in the window, as mouse and fingers report it, to points of the reported screen from its lower
    /// left.
    Vec2 ToScreen(Vec2 inWindow) const;
    Vec2 Size() const; // in the units of the mouse
    /// Above all others, also when it was minimized.
    void BringForward();
    /// After the window was uncovered or changed its size.
    void Redraw() { last.Clear(); }

private:
    SDL_Window* window;
    std::unique_ptr<Renderer> renderer;
    DrawList list, last;
    float widest; // share of the height
    bool keepsShape, hasDrawn = false;
};

} // namespace platform
