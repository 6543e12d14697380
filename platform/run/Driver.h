#pragma once

#include "platform/core/MainLoop.h"
#include "platform/scene/Component.h"

#include <filesystem>
#include <functional>

namespace platform {

/// Thrown by Driver if an action fails, for example because a node is not on the screen.
struct DriveError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Controls the game like a player: touches nodes, types, and runs scripts. Nodes are found by name: "Cell[2]" is the
/// third node named Cell.
class Driver {
public:
    /// The callback runs a frame. By default it steps the engine without a window, as fast as possible.
    explicit Driver(std::function<void()> runFrame = {});

    void Tap(std::string_view name);
    void Drag(std::string_view from, std::string_view to);
    /// Moves two fingers on the node until they are `factor` times as far apart. Uses the pointer ids 1 and 2.
    void Pinch(std::string_view name, float factor);
    void Type(std::string text);
    void Back();
    void Wait(Seconds gameTime);
    void TakeScreenshot(const std::filesystem::path& file);

    /// Returns the topmost active node with this name, or with a path such as "ConfirmDialog/GreenButton". Returns null
    /// if there is none.
    Node* Find(std::string_view name) const;
    bool IsShown(std::string_view name) const { return Find(name); }

    /// Runs a line of a script, such as `tap OKButton` or `wait 2`.
    void RunStep(std::string_view line);
    /// Runs all lines of a script. If one fails, throws an error that names the file and the line.
    void RunFile(const std::filesystem::path& file);
    /// Additional steps for scripts, by the first word of their line. The callback receives the rest of the line.
    std::map<std::string, std::function<void(std::string_view)>, std::less<>> steps;

    /// Timeout for finding a node, measured by the clock of MainLoop.
    Seconds timeout{10};

private:
    /// Waits for a node and returns its centre. If `isTouched`, the node must catch touches there.
    Vec2 WaitForNode(std::string_view name, bool isTouched = true);
    std::function<void()> runFrame;
};

} // namespace platform
