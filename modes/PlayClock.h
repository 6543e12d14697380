#pragma once

#include <functional>
#include <memory>

namespace client {

/// Measures the time in which the board is visible. Each kind of interruption has its own `Reason`, so `begin` and
/// `end` alternate strictly even if interruptions overlap.
class PlayClock {
public:
    enum Reason : unsigned {
        NotShown = 1, // before the board has appeared, and once it leaves
        Dialog = 2,
        Lesson = 4,
        Video = 8,
        Ad = 16,
        Pause = 32, // the app is in the background
        Over = 64,
    };

    /// The callbacks usually send the command that records the time.
    PlayClock(std::function<void()> begin, std::function<void()> end) : begin(std::move(begin)), end(std::move(end)) {}
    PlayClock(const PlayClock&) = delete;

    void Stop(Reason why) { Set(reasons | why); }
    void Resume(Reason why) { Set(reasons & ~unsigned(why)); }
    bool IsRunning() const { return reasons == 0; }

    /// Stops the clock while in scope. May outlive the clock.
    class Stopped {
    public:
        Stopped(PlayClock& clock, Reason why) : clock(clock.self), why(why) { clock.Stop(why); }
        ~Stopped() {
            if (const auto stopped = clock.lock()) (*stopped)->Resume(why);
        }
        Stopped(const Stopped&) = delete;

    private:
        const std::weak_ptr<PlayClock*> clock;
        const Reason why;
    };

private:
    void Set(unsigned next) {
        const bool ran = IsRunning();
        reasons = next;
        if (ran != IsRunning()) (ran ? end : begin)();
    }

    const std::shared_ptr<PlayClock*> self = std::make_shared<PlayClock*>(this);
    std::function<void()> begin, end;
    unsigned reasons = NotShown;
};

} // namespace client
