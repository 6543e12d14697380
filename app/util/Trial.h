#pragma once

#include <functional>
#include <map>
#include <string>

namespace client {

/// Something that is played at length and then counted again from its records, with a test's own expectations. A short
/// run belongs to the tests; `tools/trial NAME [SEED [ROUNDS]]` makes a long one. A feature registers its own in a test
/// file:
///
///     const Trial teaBreaks("tea_breaks", 100, 5000, [](int seed, int rounds) { …; return "5000 breaks, 25000 coins";
///     });
class Trial {
public:
    /// Plays so many rounds and tells what was counted: the same for the same seed.
    using Run = std::function<std::string(int seed, int rounds)>;

    Trial(const std::string& name, int shortRounds, int longRounds, Run run)
        : shortRounds(shortRounds), longRounds(longRounds), run(std::move(run)) {
        All().emplace(name, *this);
    }
    static std::map<std::string, Trial>& All() {
        static std::map<std::string, Trial> all; // filled before the tests begin
        return all;
    }

    int shortRounds, longRounds;
    Run run;
};

} // namespace client
