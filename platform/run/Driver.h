#pragma once

#include "platform/core/MainLoop.h"
#include "platform/scene/Component.h"

#include <filesystem>
#include <functional>

namespace platform {

/// Thrown where a step cannot be done as it is written.
struct DriveError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Plays by the names of what is on screen, as a finger would: what is hidden or covered cannot be tapped.
///
/// A name is a node's, or that of a field which a node is bound to; "ConfirmDialog/OKButton" looks below another one,
/// "Cell[2]" takes the third of that name. What is not there yet is waited for.
class Driver {
public:
    /// `step` lets a frame pass; without a window the engine's frames follow each other at once.
    explicit Driver(std::function<void()> step = {});

    void Tap(std::string_view name);
    void Drag(std::string_view from, std::string_view to);
    /// Two fingers on it, side by side, that end `factor` times as far from each other. Others may be down meanwhile.
    void Pinch(std::string_view name, float factor);
    void Type(std::string text);
    void Back();
    void Wait(Seconds gameTime);
    void TakeShot(const std::filesystem::path& file);

    /// The topmost of that name that is on screen; null for none.
    Node* Find(std::string_view name) const;
    bool IsShown(std::string_view name) const { return Find(name); }

    /// One line of a script: `tap OKButton`, `drag Slot1 Tile_3_4`, `pinch 1.5 Board`, `type hello`, `back`, `wait 2`,
    /// `tree`, `tree ConfirmDialog`, `shot lobby.png`. Empty lines and those that begin with # say nothing.
    void Do(std::string_view line);
    /// Throws with the file and the number of the line that failed.
    void RunFile(const std::filesystem::path& file);
    /// What a program adds to those, by the line's first word; they take the rest.
    std::map<std::string, std::function<void(std::string_view)>, std::less<>> steps;

    /// How long a name is waited for, in the game's time.
    Seconds patience{10};

private:
    /// Its middle. What is touched must take touches there.
    Vec2 Reach(std::string_view name, bool isTouched = true);
    std::function<void()> step;
};

} // namespace platform
