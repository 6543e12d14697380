#include "platform/run/Driver.h"

#include "platform/core/Files.h"
#include "platform/core/Headless.h"
#include "platform/draw/Window.h"
#include "platform/input/Hits.h"
#include "platform/input/Input.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"

namespace platform {

namespace {

constexpr double maxWait = 24 * 3600;

/// Returns all active nodes, from the lowest to the topmost.
std::vector<Node*> ActiveNodesInDrawOrder() {
    std::vector<Node*> shown;
    for (const Canvas* canvas : Canvas::InDrawOrder()) {
        const auto visit = [&](this const auto& self, Node& node) -> void {
            const auto* nestedCanvas = node.Get<Canvas>();
            if (!node.IsActive() || (nestedCanvas && nestedCanvas != canvas && nestedCanvas->IsDrawnSeparately()))
                return;
            shown.push_back(&node);
            for (Node* child : node.Children()) self(*child);
        };
        visit(*canvas->node);
    }
    return shown;
}

/// Searches the node's components for a field with this name, and returns the node that the field refers to. Returns
/// null if there is none or if it is inactive.
Node* FindBoundNode(const Node& node, std::string_view name) {
    for (Component* component : node.Components())
        if (const Field* field = component->Type().GetDescription().FindField(name); field && field->type->target)
            if (Node* target = field->type->target(field->addressIn(component)); target && target->IsActiveInTree())
                return target;
    return nullptr;
}

bool IsVisible(const Node& node) {
    for (const Node* above = &node; above; above = above->Parent())
        if (const auto* group = above->Get<OpacityGroup>(); group && group->opacity <= 0) return false;
    return true;
}

std::string_view TakePart(std::string_view& text, char separator) {
    const auto end = std::min(text.find(separator), text.size());
    const std::string_view part = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    return part;
}

} // namespace

Driver::Driver(std::function<void()> runFrame) : runFrame(std::move(runFrame)) {
    if (!this->runFrame)
        this->runFrame = [] {
            Engine::Get().Step();
            WaitForBackgroundThreads();
        };
}

Node* Driver::Find(std::string_view name) const {
    const auto shown = ActiveNodesInDrawOrder();
    Node* ancestor = nullptr;
    while (!name.empty()) {
        std::string_view index = TakePart(name, '/');
        const std::string_view part = TakePart(index, '[');
        int number = -1;
        if (!index.empty() && (!index.ends_with(']') || !ReadValue(index.substr(0, index.size() - 1), number)))
            throw DriveError(fmt::format("{}[{} is not a valid name", part, index));

        std::vector<Node*> found;
        for (Node* node : shown)
            if (node->Name() == part && (!ancestor || (node != ancestor && node->IsWithin(*ancestor))))
                found.push_back(node);
        if (found.empty())
            for (const Node* node : shown)
                if (!ancestor || node->IsWithin(*ancestor))
                    if (Node* target = FindBoundNode(*node, part)) found.push_back(target);
        if (found.empty() || number >= int(found.size())) return nullptr;
        ancestor = number < 0 ? found.back() : found[number];
    }
    return ancestor;
}

Vec2 Driver::WaitForNode(std::string_view name, bool isTouched) {
    Engine& engine = Engine::Get();
    const Seconds end = MainLoop::Get().RealTime() + timeout;
    for (std::string problem;;) {
        if (const Node* node = Find(name)) {
            const Corners corners = node->WorldCorners();
            const Vec2 middle = engine.WorldToScreen((corners[0] + corners[2]) * .5f), screen = engine.ScreenSize();
            const Node* top = TopNodeAt(middle);
            if (!IsVisible(*node))
                problem = fmt::format("{} is not visible", name);
            else if (!Rect{0, 0, screen.x, screen.y}.Contains(middle))
                problem = fmt::format("{} is off screen, at {:.0f},{:.0f}", name, middle.x, middle.y);
            else if (!isTouched)
                return middle;
            else if (Input::Get().IsIgnoringTaps(middle))
                problem = fmt::format("{} does not accept touches yet", name);
            else if (!top)
                problem = fmt::format("{} does not accept touches", name);
            else if (!top->IsWithin(*node) && !node->IsWithin(*top))
                problem = fmt::format("{} is covered by {}", name, top->Path());
            else
                return middle;
        } else {
            problem = fmt::format("there is no {} on screen", name);
        }
        if (MainLoop::Get().RealTime() >= end) throw DriveError(problem);
        runFrame();
    }
}

void Driver::Tap(std::string_view name) {
    Input& input = Input::Get();
    input.Press(0, WaitForNode(name));
    runFrame();
    input.Release(0);
    runFrame();
}

void Driver::Drag(std::string_view from, std::string_view to) {
    constexpr int frames = 12;
    const Vec2 start = WaitForNode(from), end = WaitForNode(to, false);
    const Ref<Node> draggedNode = Find(from);
    Input& input = Input::Get();
    input.Press(0, start);
    runFrame();
    for (int i = 1; i <= frames; ++i) {
        input.Move(0, start + (end - start) * (float(i) / frames));
        runFrame();
    }
    // The dragged node may float beside the finger: moves the finger on until the node itself has arrived.
    const auto nodeCentre = [&] {
        const Corners corners = draggedNode->WorldCorners();
        return Engine::Get().WorldToScreen((corners[0] + corners[2]) * .5f);
    };
    Vec2 finger = end;
    for (int i = 0; i < 5 && draggedNode && nodeCentre() != start; ++i) {
        finger = finger + end - nodeCentre();
        input.Move(0, finger);
        runFrame();
    }
    input.Release(0);
    runFrame();
}

void Driver::Pinch(std::string_view name, float factor) {
    constexpr int frames = 12;
    const Vec2 centre = WaitForNode(name), baseOffset{Engine::Get().ScreenSize().x / 16, 0};
    const float maxFactor = std::max(1.f, factor);
    Input& input = Input::Get();
    for (int i = 0; i <= frames; ++i) {
        const Vec2 offset = baseOffset * std::lerp(maxFactor / factor, maxFactor, float(i) / frames);
        for (const int finger : {1, 2}) {
            const Vec2 position = finger == 1 ? centre - offset : centre + offset;
            i ? input.Move(finger, position) : input.Press(finger, position);
        }
        runFrame();
    }
    for (const int finger : {1, 2}) input.Release(finger);
    runFrame();
}

void Driver::Type(std::string text) {
    Input::Get().Type(std::move(text));
    runFrame();
}

void Driver::Back() {
    Input::Get().PressKey(Key::Back);
    runFrame();
}

void Driver::Wait(Seconds gameTime) {
    const Seconds end = MainLoop::Get().RealTime() + gameTime;
    while (MainLoop::Get().RealTime() < end) runFrame();
}

void Driver::TakeScreenshot(const std::filesystem::path& file) {
    if (const int error = ReplaceFile(file, TakePicture()->ToPng()))
        throw DriveError(fmt::format("cannot write {}: {}", file.string(), std::strerror(error)));
}

void Driver::RunStep(std::string_view line) {
    while (line.ends_with('\r') || line.ends_with(' ')) line.remove_suffix(1);
    const std::string_view fullLine = line, verb = TakePart(line, ' ');
    if (fullLine.empty() || fullLine.starts_with('#')) return;
    double seconds = 0;
    if (verb == "tap" && !line.empty())
        Tap(line);
    else if (verb == "drag" && line.contains(' ')) {
        const std::string_view from = TakePart(line, ' ');
        Drag(from, line);
    } else if (float factor = 0; verb == "pinch" && ReadValue(TakePart(line, ' '), factor) && factor > 0)
        Pinch(line, factor);
    else if (verb == "type")
        Type(std::string(line));
    else if (verb == "back" && line.empty())
        Back();
    else if (verb == "wait" && ReadValue(line, seconds) && seconds >= 0 && seconds <= maxWait)
        Wait(Seconds(seconds));
    else if (verb == "shot" && !line.empty())
        TakeScreenshot(line);
    else if (verb == "tree") {
        const Node* node = line.empty() ? nullptr : Find(line);
        if (!line.empty() && !node) throw DriveError(fmt::format("there is no {} on screen", line));
        fmt::print("{}", node ? Dump(*node) : DumpScene());
    } else if (const auto customStep = steps.find(verb); customStep != steps.end())
        customStep->second(line);
    else
        throw DriveError(fmt::format("\"{}\" is not a valid step", fullLine));
}

void Driver::RunFile(const std::filesystem::path& file) {
    const auto text = ReadFile(file);
    if (!text) throw DriveError(text.error());
    std::string_view rest = *text;
    for (int lineNumber = 1; !rest.empty(); ++lineNumber) {
        try {
            RunStep(TakePart(rest, '\n'));
        } catch (const DriveError& error) {
            throw DriveError(fmt::format("{}:{}: {}", file.string(), lineNumber, error.what()));
        }
    }
}

} // namespace platform
