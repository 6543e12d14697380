#pragma once

#include <functional>
#include <memory>

namespace client {

/// Tells its owner when the player can play on the board. Calls `onStart` when play begins or continues, and `onStop`
/// when an interruption begins. Interruptions may overlap: each kind has its own `Reason`, and play continues only when
/// none is left.
class PlayClock {
public:
    enum Reason : unsigned {
        NotShown = 1, // the board has not appeared yet, or has closed
        Dialog = 2,
        Lesson = 4,
        Video = 8,
        Ad = 16,
        Pause = 32, // the app is in the background
        Over = 64,  // the game on the board has ended
    };

    PlayClock(std::function<void()> onStart, std::function<void()> onStop)
        : onStart(std::move(onStart)), onStop(std::move(onStop)) {}
    PlayClock(const PlayClock&) = delete;

    void Stop(Reason reason) { SetReasons(reasons | reason); }
    void Resume(Reason reason) { SetReasons(reasons & ~unsigned(reason)); }
    bool IsRunning() const { return reasons == 0; }

    /// Stops the clock until this object is destroyed. The clock may be destroyed first.
    class ScopedStop {
    public:
        ScopedStop(PlayClock& clock, Reason reason) : clock(clock.self), reason(reason) { clock.Stop(reason); }
        ~ScopedStop() {
            if (const auto stopped = clock.lock()) (*stopped)->Resume(reason);
        }
        ScopedStop(const ScopedStop&) = delete;

    private:
        const std::weak_ptr<PlayClock*> clock;
        const Reason reason;
    };

private:
    void SetReasons(unsigned newReasons) {
        const bool wasRunning = IsRunning();
        reasons = newReasons;
        if (wasRunning != IsRunning()) (wasRunning ? onStop : onStart)();
    }

    const std::shared_ptr<PlayClock*> self = std::make_shared<PlayClock*>(this);
    std::function<void()> onStart, onStop;
    unsigned reasons = NotShown;
};

} // namespace client
