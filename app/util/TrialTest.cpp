#include "app/util/Trial.h"
#include "backend/Api.h"
#include "platform/core/Dates.h"
#include "platform/core/MainLoop.h"
#include "platform/core/TestDate.h"

#include <gtest/gtest.h>

namespace client {

/// Runs each trial: briefly by default, long if TRIAL_SEED is set, or for TRIAL_ROUNDS rounds.
class TrialTest : public testing::TestWithParam<std::string> {};

TEST_P(TrialTest, CountsTheSameAgain) {
    const Trial& trial = Trial::All().at(GetParam());
    const char *seed = std::getenv("TRIAL_SEED"), *given = std::getenv("TRIAL_ROUNDS");
    const int rounds = given ? std::atoi(given) : seed ? trial.longRounds : trial.shortRounds;
    fmt::print("{}\n", trial.run(seed ? std::atoi(seed) : 0, rounds));
    const platform::Time began = platform::UtcClock::now();
    const auto again = [&] { // with the same start time
        platform::MainLoop::Get().ResetClock();
        platform::SetTestDate(began);
        backend::ServiceContext::SetTestDate(backend::Id(platform::ToUnixTime(began)));
        return trial.run(1, std::min(5, trial.shortRounds));
    };
    const std::string first = again();
    EXPECT_EQ(again(), first) << "the same seed gives the same run";
}
INSTANTIATE_TEST_SUITE_P(Trials, TrialTest, testing::ValuesIn([] {
                             std::vector<std::string> names;
                             for (const auto& [name, trial] : Trial::All()) names.push_back(name);
                             return names;
                         }()),
                         [](const auto& info) { return info.param; });

} // namespace client
