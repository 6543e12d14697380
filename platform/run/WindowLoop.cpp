#include "platform/run/WindowLoop.h"

#include "platform/draw/Window.h"
#include "platform/input/Hits.h"
#include "platform/input/Input.h"
#include "platform/scene/Engine.h"
#include "platform/widgets/TextField.h"

#include <csignal>
#include <SDL.h>

namespace platform {

namespace {

/// Like std::chrono::steady_clock, but also counts the time while the computer sleeps.
struct Clock {
    using duration = std::chrono::nanoseconds;
    using rep = duration::rep;
    using period = duration::period;
    using time_point = std::chrono::time_point<Clock>;
    static constexpr bool is_steady = true;
    static time_point now() {
        timespec time{};
        clock_gettime(CLOCK_BOOTTIME, &time);
        return time_point(std::chrono::seconds(time.tv_sec) + duration(time.tv_nsec));
    }
};

/// Returns the key code of a key press. If a letter key types a non-ASCII character, such as "ж", returns the Latin
/// letter on the same key of a US keyboard.
SDL_Keycode LetterOf(const SDL_Keysym& pressed) {
    const bool isLetter = pressed.scancode >= SDL_SCANCODE_A && pressed.scancode <= SDL_SCANCODE_Z;
    return pressed.sym < 128 || !isLetter ? pressed.sym : SDLK_a + (pressed.scancode - SDL_SCANCODE_A);
}

std::optional<Key> KeyOf(const SDL_Keysym& pressed) {
    if ((pressed.mod & KMOD_CTRL) && LetterOf(pressed) == SDLK_a) return Key::SelectAll;
    switch (pressed.sym) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: return Key::Back;
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return pressed.mod & KMOD_SHIFT ? Key::NewLine : Key::Enter;
    case SDLK_BACKSPACE: return Key::Backspace;
    case SDLK_DELETE: return Key::Delete;
    case SDLK_LEFT: return Key::Left;
    case SDLK_RIGHT: return Key::Right;
    case SDLK_HOME: return Key::Home;
    case SDLK_END: return Key::End;
    default: return std::nullopt;
    }
}

std::string ClipboardText() {
    char* text = SDL_GetClipboardText();
    std::string result = text;
    SDL_free(text);
    return result;
}

/// Copies the selected text to the clipboard. Returns false if no text is selected or the copying fails.
bool CopySelectedText() {
    const Node* selected = Input::Get().Selected();
    const auto* field = selected ? selected->Get<TextField>() : nullptr;
    const std::string text = field ? field->SelectedText() : "";
    return !text.empty() && SDL_SetClipboardText(text.c_str()) == 0;
}

} // namespace

struct WindowLoop::State {
    State(const char* title, bool keepsShape) : window(title, keepsShape) {}

    Window window;
    Clock::time_point lastFrameAt = Clock::now(), pausedAt;
    bool isMouseDown = false;
    std::string latinLetter; // for non-Latin keyboards: the Latin letter of the last pressed key; otherwise empty
    bool isShortcut = false; // Ctrl is held, so typed letters are not text
    SDL_Cursor *arrow = SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_ARROW),
               *hand = SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_HAND);
};

WindowLoop::WindowLoop(const char* title, bool keepsShape) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"); // touches must not send mouse events as well
    state = std::make_unique<State>(title, keepsShape);
    // If the terminal is closed, the game ends as with Ctrl+C, which SDL handles. If the game was started with nohup,
    // it continues.
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
    SDL_StartTextInput();
}
WindowLoop::~WindowLoop() = default;

void WindowLoop::HandleEvents() {
    Engine& engine = Engine::Get();
    Input& input = Input::Get();
    const auto pause = [&] {
        state->pausedAt = Clock::now();
        engine.Pause();
    };
    const auto resume = [&] {
        if (!engine.IsPaused()) return;
        engine.Resume(Clock::now() - state->pausedAt);
        state->lastFrameAt = Clock::now(); // Engine::Resume has already accounted for the pause
    };
    if (takeActivation && takeActivation()) state->window.BringForward();
    for (SDL_Event event; SDL_PollEvent(&event);) {
        const auto& finger = event.tfinger;
        const auto touchPosition = [&] {
            return state->window.ToScreen(state->window.Size() * Vec2{finger.x, finger.y});
        };
        switch (event.type) {
        case SDL_QUIT: engine.Quit(); break;
        case SDL_APP_LOWMEMORY: engine.lowMemory(); break;
        case SDL_APP_DIDENTERBACKGROUND: pause(); break;
        case SDL_APP_WILLENTERFOREGROUND: resume(); break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) pause();
            if (event.window.event == SDL_WINDOWEVENT_RESTORED) resume();
            if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) state->window.FitScreen();
            if (event.window.event == SDL_WINDOWEVENT_EXPOSED || event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED)
                state->window.Redraw();
            break;
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button != SDL_BUTTON_LEFT) break;
            state->isMouseDown = true;
            input.Press(mouse, state->window.ToScreen({float(event.button.x), float(event.button.y)}));
            break;
        case SDL_MOUSEMOTION:
            if (const Vec2 position = state->window.ToScreen({float(event.motion.x), float(event.motion.y)});
                state->isMouseDown)
                input.Move(mouse, position);
            else
                SDL_SetCursor(ReactsToTapsAt(position) ? state->hand : state->arrow);
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT && std::exchange(state->isMouseDown, false))
                input.Release(mouse);
            break;
        case SDL_MOUSEWHEEL:
            input.TurnWheel(state->window.ToScreen({float(event.wheel.mouseX), float(event.wheel.mouseY)}),
                            event.wheel.preciseY);
            break;
        case SDL_FINGERDOWN: input.Press(int(finger.fingerId) + 1, touchPosition()); break;
        case SDL_FINGERMOTION: input.Move(int(finger.fingerId) + 1, touchPosition()); break;
        case SDL_FINGERUP: input.Release(int(finger.fingerId) + 1); break;
        case SDL_TEXTINPUT:
            if (!state->isShortcut) input.Type(event.text.text, std::exchange(state->latinLetter, {}));
            break;
        case SDL_DROPFILE:
            if (fileDropped) fileDropped(event.drop.file);
            SDL_free(event.drop.file);
            break;
        case SDL_KEYDOWN: HandleKey(event.key); break;
        case SDL_KEYUP: state->isShortcut = false; break;
        default: break;
        }
    }
}

void WindowLoop::HandleKey(const SDL_KeyboardEvent& event) {
    Input& input = Input::Get();
    const SDL_Keycode letter = LetterOf(event.keysym);
    state->latinLetter = letter == event.keysym.sym ? "" : std::string(1, char(letter));
    state->isShortcut = (event.keysym.mod & KMOD_CTRL) && !(event.keysym.mod & KMOD_ALT);
    if (event.keysym.sym == SDLK_F12 && !event.repeat && toolsKeyPressed) toolsKeyPressed();
    if (event.keysym.mod & KMOD_CTRL) {
        if (letter == SDLK_v) input.Type(ClipboardText());
        if (letter == SDLK_c) CopySelectedText();
        if (letter == SDLK_x && CopySelectedText()) input.PressKey(Key::Delete);
        if (letter == SDLK_q) Engine::Get().Quit();
    }
    if (event.keysym.sym == SDLK_TAB && !(event.keysym.mod & (KMOD_ALT | KMOD_CTRL))) input.Type("\t");
    if (const auto key = KeyOf(event.keysym); key && ((*key != Key::Back && *key != Key::Enter) || !event.repeat))
        input.PressKey(*key);
}

void WindowLoop::Step() {
    Engine& engine = Engine::Get();
    HandleEvents();
    const auto now = Clock::now();
    if (!engine.IsPaused()) {
        engine.StepAfter(now - state->lastFrameAt);
        state->window.Draw();
    } else if (whilePaused && whilePaused(now - state->pausedAt)) {
        state->pausedAt = now;
    }
    state->lastFrameAt = now;
    const auto frame = std::chrono::duration_cast<Clock::duration>(Seconds(1. / engine.frameRate));
    std::this_thread::sleep_until(now + frame);
}

void WindowLoop::Run() {
    while (!Engine::Get().IsQuitting()) Step();
}

} // namespace platform
