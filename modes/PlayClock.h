#pragma once

#include <functional>
#include <memory>

namespace client {

/// Measures how long the player can play on a visible board. Each kind of interruption sets its own `Reason`, and the
/// clock runs only while none is set. Therefore `begin` and `end` are called alternately even if interruptions overlap.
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

    /// `begin` is called when the clock starts, `end` when it stops. They usually send the command that records the
    /// time.
    PlayClock(std::function<void()> begin, std::function<void()> end) : begin(std::move(begin)), end(std::move(end)) {}
    PlayClock(const PlayClock&) = delete;

    void Stop(Reason why) { Set(reasons | why); }
    void Resume(Reason why) { Set(reasons & ~unsigned(why)); }
    bool IsRunning() const { return reasons == 0; }

    /// Stops the clock until this object is destroyed. The clock may be destroyed first.
    class ScopedStop {
    public:
        ScopedStop(PlayClock& clock, Reason why) : clock(clock.self), why(why) { clock.Stop(why); }
        ~ScopedStop() {
            if (const auto stopped = clock.lock()) (*stopped)->Resume(why);
        }
        ScopedStop(const ScopedStop&) = delete;

    private:
        const std::weak_ptr<PlayClock*> clock;
        const Reason why;
    };

private:
    void Set(unsigned next) {
        const bool wasRunning = IsRunning();
        reasons = next;
        if (wasRunning != IsRunning()) (wasRunning ? end : begin)();
    }

    const std::shared_ptr<PlayClock*> self = std::make_shared<PlayClock*>(this);
    std::function<void()> begin, end;
    unsigned reasons = NotShown;
};

} // namespace client
