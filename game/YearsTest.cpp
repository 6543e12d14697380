#include "app/util/Lists.h"
#include "app/util/Trial.h"
#include "game/GameTest.h"
#include "match/records/CompletedMatches.h"
#include "match/records/MatchRecords.h"
#include "match/stakes/StakesCommands.h"
#include "modes/events/EventPrizes.h"
#include "modes/leagues/SeasonPrizes.h"
#include "modes/wordly/WordlyCommands.h"
#include "modes/wordly/WordlyManager.h"
#include "platform/input/Input.h"
#include "services/TestService.h"
#include "state/ISimulationManager.h"
#include "state/Tuning.h"

namespace client {
namespace {

using platform::Seconds;

/// Simulates years of play with 13 matches a day. Measures how long a start takes, how large the save grows, and how
/// much data the game sends.
class Years : TestService, public GameTest {
public:
    explicit Years(int seed) : TestService(SettingsWithCommunity()), random(seed) {
        StartOnDay(0);
        UnlockByTurns(1000);
        game::SetCounter(*GameState::Player, "MatchesStarted", 200);
        game::GrantResource(*GameState::Player, game::KnownETs::ResourceGems, 1'000'000, GameTime::Now(),
                            game::GrantContextType::Admin);
        StartOnDay(0);
        fmt::print("{:>28} {:>8.0f}\n", "first start, ms", startMs);
    }

    std::string Play(int days) {
        for (int day = 0; day < days; ++day) {
            if (day % 50 == 49) StartOnDay(day);
            PlayDay(day);
        }
        StartOnDay(days);
        fmt::print("{:>28} {:>8.0f}\n", "start, ms", startMs);
        CheckLimit("record, kB", double(GameState::Player->record.ByteSizeLong()) / 1e3, 600);
        CheckLimit("save, MB", SaveSize(), 2.5);
        if (days >= 20) PlayAnHour();
        return fmt::format("{} days, {} matches, {} points", days, matches, points);
    }

protected:
    void TestBody() override {}

private:
    /// Returns the CPU time of the main thread in milliseconds. Other programs do not influence it.
    static double CpuMilliseconds() {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
    }
    static void CheckLimit(const char* what, double amount, double maxAmount) {
        fmt::print("{:>28} {:>8.2f}\n", what, amount);
        EXPECT_LT(amount, maxAmount) << what;
    }
    static void Do(game::PlayerCommand command) { WrapErrors(Enqueue(std::move(command))); }

    void StartOnDay(int day) {
        if (engine) ServiceLocator::SimulationManager->ForceSave();
        host.SetClockOffset(backend::Id(day) * 86400);
        engine.reset();
        const double begin = CpuMilliseconds();
        Start();
        startMs = CpuMilliseconds() - begin;
        CloseOpenDialogs();
    }
    double SaveSize() const {
        double size = 0;
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder.Path()))
            if (file.path().extension() == ".bytes") size += double(file.file_size()) / 1e6;
        return size;
    }

    void PlayDay(int day) {
        using namespace game;
        for (int i = 0; i < 13; ++i) PlayMatch();
        const int boardEtid = ServiceLocator::WordlyManager->EasyBoardEtid();
        Do(CreateWordlyStartBoardCommand(boardEtid, "crane", 1000 + day));
        for (const char* guess : {"slate", "grain", "brace", "crane"})
            Do(CreateWordlySubmitWordCommand(boardEtid, guess, 1000 + day));
        Do(CreateWordlyBoardFinishedCommand(boardEtid, 1000 + day, true));
        const std::vector coins{Reward(ResourceGrant, KnownETs::Coins, 10)};
        // The id of today's event. Each day of the week has its own event, which gets a new id each week.
        const std::int64_t event = (2 + day % 7) * 100'000 + day / 7;
        Do(CreateLogEventRewardClaimedCommand(event, coins, fmt::format("event {} place 4", event), 0));
        Do(CreateLogEventRewardClaimedCommand(event, coins, fmt::format("event {} goal 2", event), 2));
        if (day % 7 == 0) Do(CreateClaimLeagueRewardsCommand(160 + day / 7, 4, "Pro1", coins));
        engine->Step();
    }
    void PlayMatch() {
        using namespace game;
        const std::string id = fmt::format("{:08x}-0000-4000-8000-{:012x}", ++matches * 2654435761u, matches);
        const bool isBot = random.Next(3) == 0;
        const std::int64_t opponent = isBot ? 101 + random.Next(200) : 1'000'000 + random.Next(5000);
        const std::string difficulty = PickRandom(difficulties, random);
        const int stakes = random.Next(8) == 0 ? Tuning(*GameState::Player).available_table_stakes(0) : 0;
        Do(CreateLogMatchStartedCommand({id, difficulty, opponent, isBot, true, 2}));
        if (stakes) Do(CreateInitializeHighStakesMatchCommand(id, stakes, 10));
        if (stakes) Do(CreateDepositTableStakesCommand(id, stakes));

        LogMatchCompletedCommand completedMatch;
        completedMatch.set_match_id(id);
        completedMatch.set_difficulty(difficulty);
        completedMatch.set_opponent_id(opponent);
        completedMatch.set_coins_awarded(10);
        completedMatch.set_did_win(random.Next(20) < 11);
        for (auto* performance :
             {completedMatch.mutable_my_performance(), completedMatch.mutable_their_performance()}) {
            performance->set_did_win((performance == &completedMatch.my_performance()) == completedMatch.did_win());
            performance->set_turns_submitted(11);
            performance->set_perfect_turns_submitted(2);
            performance->set_total_letters_completed(44);
            performance->set_total_words_completed(12);
            performance->set_total_bonus_squares(6);
            performance->set_best_turn(50 + random.Next(40));
            performance->set_total_points_won(200 + random.Next(300));
            points += performance->total_points_won();
        }
        Do(CreateLogMatchCompletedCommand(completedMatch));
        if (stakes)
            Do(CreateConcludeStakesMatchCommand(
                id, stakes, {completedMatch.did_win() ? 18 : 0, completedMatch.did_win(), true, "Over"}));
    }

    /// Simulates an hour in which the player takes a turn every half minute. A match has eleven turns.
    void PlayAnHour() {
        double sentMegabytes = 0;
        std::vector<double> frames;
        for (int turn = 0, wasSending = 0; turn < 110; ++turn) {
            platform::Input::Get().Press(0, {3, 3});
            engine->Step();
            platform::Input::Get().Release(0);
            Do(game::CreateLogTurnTakenCommand({30, 1, 1, 4, "Easy"}));
            if (turn % 11 == 10) PlayMatch();
            double longestFrame = 0;
            for (int i = 0; i < 11; ++i) {
                const double begin = CpuMilliseconds();
                engine->Step(Seconds(3));
                if (i < 3) longestFrame = std::max(longestFrame, CpuMilliseconds() - begin);
                const bool isSending = ServiceLocator::SimulationManager->IsUploading();
                if (isSending && !wasSending) sentMegabytes += SaveSize();
                wasSending = isSending;
            }
            frames.push_back(longestFrame);
        }
        std::ranges::sort(frames);
        fmt::print("{:>28} {:>8.1f}\n", "longest frame after a turn", frames[frames.size() / 2]);
        CheckLimit("sent in an hour, MB", sentMegabytes, 30);
    }

    const std::vector<std::string> difficulties{"Easy", "Medium", "Hard"};
    Random random;
    unsigned matches = 0;
    int points = 0;
    double startMs = 0;
};

const Trial years("years", 20, 1500, [](int seed, int days) { return Years(seed).Play(days); });

} // namespace
} // namespace client
