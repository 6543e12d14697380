#pragma once

#include <functional>
#include <map>
#include <string>

namespace client {

/// A long test of a feature with random actions. The tests run it briefly; `tools/trial NAME [SEED [ROUNDS]]` runs it
/// at length. A feature registers its trial in a test file:
///
///     const Trial teaBreaks("tea_breaks", 100, 5000, [](int seed, int rounds) { …; return "5000 breaks, 25000 coins";
///     });
class Trial {
public:
    /// Plays the given number of rounds and returns a summary. The same seed gives the same summary.
    using Run = std::function<std::string(int seed, int rounds)>;

    Trial(const std::string& name, int shortRounds, int longRounds, Run run)
        : shortRounds(shortRounds), longRounds(longRounds), run(std::move(run)) {
        All().emplace(name, *this);
    }
    static std::map<std::string, Trial>& All() {
        static std::map<std::string, Trial> all; // each Trial adds itself before the tests begin
        return all;
    }

    int shortRounds, longRounds;
    Run run;
};

} // namespace client
