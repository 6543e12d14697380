#include "app/util/Trial.h"
#include "backend/Api.h"
#include "platform/core/Dates.h"
#include "platform/core/MainLoop.h"
#include "platform/core/TestDate.h"

#include <gtest/gtest.h>

namespace client {

/// Runs each trial briefly. The environment variable TRIAL_SEED sets the seed and selects a long run. TRIAL_ROUNDS sets
/// the number of rounds.
class TrialTest : public testing::TestWithParam<std::string> {};

TEST_P(TrialTest, SameSeedGivesTheSameRun) {
    const Trial& trial = Trial::All().at(GetParam());
    const char *seed = std::getenv("TRIAL_SEED"), *givenRounds = std::getenv("TRIAL_ROUNDS");
    const int rounds = givenRounds ? std::atoi(givenRounds) : seed ? trial.longRounds : trial.shortRounds;
    fmt::print("{}\n", trial.run(seed ? std::atoi(seed) : 0, rounds));
    const platform::Time startTime = platform::UtcClock::now();
    // Both runs also start at the same time, since a trial may depend on the date.
    const auto runWithFixedSeed = [&] {
        platform::MainLoop::Get().ResetClock();
        platform::SetTestDate(startTime);
        backend::ServiceContext::SetTestDate(backend::Id(platform::ToUnixTime(startTime)));
        return trial.run(1, std::min(5, trial.shortRounds));
    };
    const std::string first = runWithFixedSeed();
    EXPECT_EQ(runWithFixedSeed(), first) << "the same seed gives the same run";
}
INSTANTIATE_TEST_SUITE_P(Trials, TrialTest, testing::ValuesIn([] {
                             std::vector<std::string> names;
                             for (const auto& [name, trial] : Trial::All()) names.push_back(name);
                             return names;
                         }()),
                         [](const auto& info) { return info.param; });

} // namespace client
