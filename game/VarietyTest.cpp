#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/GameFile.h"
#include "app/util/TempFolder.h"
#include "app/util/Trial.h"
#include "content/PackedContent.h"
#include "content/TestTemplates.h"
#include "levels/LevelCreatorManager.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "modes/themed_daily/ThemedDailyRules.h"
#include "modes/word_jumble/WordJumbleData.h"
#include "platform/devices/Devices.h"
#include "platform/scene/Engine.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"

#include <gtest/gtest.h>

namespace client {
namespace {

constexpr int matchesPerEvening = 13;
constexpr size_t maxBoardsAtService = 40; // number of recent boards that the service stores for each player

/// The boards and clues that the player has seen so far, each with the last day on which it appeared.
struct SeenBoards {
    std::map<std::string, int> boards;
    std::map<std::pair<std::string, std::string>, int> clues; // the key is the clue's answer and its text or picture
    int boardCount = 0, repeats = 0, firstRepeatDay = -1, clueCount = 0, cluesRepeatedInAWeek = 0;

    void RecordMatch(const game::QuibbletGameState& board, int day) {
        RecordBoard(board.level_id(), day);
        for (const auto& hint : board.hints()) {
            const auto [known, isNew] =
                clues.try_emplace({hint.answer(), hint.icon().empty() ? hint.hint() : hint.icon()}, day);
            ++clueCount;
            cluesRepeatedInAWeek += !isNew && day - std::exchange(known->second, day) < 7;
        }
    }
    void RecordBoard(const std::string& id, int day) {
        ++boardCount;
        if (boards.insert_or_assign(id, day).second) return;
        ++repeats;
        if (firstRepeatDay < 0) firstRepeatDay = day;
    }
    std::string Summarise() const {
        return fmt::format("{:>12} {:>14} %", firstRepeatDay < 0 ? "none" : fmt::format("day {}", firstRepeatDay + 1),
                           100 * repeats / std::max(1, boardCount));
    }
};

/// Simulates a player with thirteen matches and a solo crossword every evening, and records when boards and clues
/// repeat.
class DailyPlayer {
public:
    explicit DailyPlayer(int seed) : random(seed) {
        platform::Devices::Use({folder.Path()});
        ServiceLocator::Time = time;
        ServiceLocator::LevelTemplates =
            std::make_shared<QuibbletLevelTemplateManager>(PackedContentFolder(), folder.Path(), Random(seed));
        if (!ServiceLocator::LevelTemplates->Init().Result()) throw std::runtime_error("there are no levels");
        InitializeExperiments(*player, "{}");
        game::SetCounter(*player, "MatchesStarted", 200);
        GameState::Player = player;
    }
    ~DailyPlayer() {
        GameState::Player = nullptr;
        ServiceLocator::LevelTemplates = nullptr;
        ServiceLocator::Time = nullptr;
    }

    /// Plays for some days, and returns the boards that the player has seen. If `size` is empty, the boards have random
    /// sizes.
    SeenBoards Play(const std::string& size, int days, bool hasFriend = false) {
        // Recent boards stored on the player's device and on the friend's device.
        std::array<std::string, 2> recentOnDevice;
        // Recent boards that the service stores for both players, newest first.
        std::array<std::vector<std::string>, 2> recentAtService;
        SeenBoards seen;
        for (int day = 0; day < days; ++day) {
            BeginDay(day);
            const auto deal = [&](int boardCreator, bool isTogether) {
                auto& preferences = platform::Devices::Get().store.preferences;
                preferences.SetString("RecentLevels", recentOnDevice[boardCreator]);
                auto recent = recentAtService[boardCreator];
                if (isTogether) std::ranges::copy(recentAtService[1 - boardCreator], std::back_inserter(recent));
                auto board = Deal(size.empty() ? AnySize() : size, std::move(recent));
                recentOnDevice[boardCreator] = preferences.GetString("RecentLevels");
                for (const int player : {0, 1}) {
                    if (player != boardCreator && !isTogether) continue;
                    preferences.SetString("RecentLevels", recentOnDevice[player]);
                    RememberLevel(board.level_id());
                    recentOnDevice[player] = preferences.GetString("RecentLevels");
                    recentAtService[player].insert(recentAtService[player].begin(), board.level_id());
                    recentAtService[player].resize(std::min(recentAtService[player].size(), maxBoardsAtService));
                    if (player == 0) seen.RecordMatch(board, day);
                }
            };
            for (int match = 0; match < matchesPerEvening; ++match) {
                const bool isTogether = hasFriend && match % 2;
                if (!isTogether || random.Next(2))
                    deal(0, isTogether);
                else
                    deal(1, true);
                if (hasFriend && !isTogether) deal(1, false);
            }
            platform::Devices::Get().store.preferences.SetString("RecentLevels", recentOnDevice[0]);
            const auto solo = creator->CreateSoloLevel(size.empty() ? AnySize() : size, "en-US");
            seen.RecordBoard(solo.Result()->level_template_id(), day);
            recentOnDevice[0] = platform::Devices::Get().store.preferences.GetString("RecentLevels");
        }
        return seen;
    }

    /// Returns the themed boards that the player gets on `days` days in a row.
    SeenBoards PlayThemes(int days) {
        SeenBoards seen;
        for (int day = 0; day < days; ++day) {
            BeginDay(day);
            const auto board =
                creator->CreatePracticeLevel({.player = 7, .difficulty = "EasyThemed"}, "en-US",
                                             game::ThemeOfDay(game::ThemedDailyTuning(*player), GameTime::Now()));
            seen.RecordBoard(board.Result()->level_id(), day);
        }
        return seen;
    }

private:
    void BeginDay(int day) {
        const std::chrono::nanoseconds moment = std::chrono::days(22'000 + day);
        (void)time->Synchronize(fmt::to_string(moment.count()));
    }
    std::string AnySize() { return std::array{"Easy", "Medium", "Hard"}[random.Next(3)]; }

    game::QuibbletGameState Deal(const std::string& size, std::vector<std::string> recent) {
        return *creator
                    ->CreateLevel({.player = 7, .opponent = 8, .difficulty = size}, std::move(recent), "en-US", false)
                    .Result();
    }

    TempFolder folder;
    platform::Engine engine;
    Random random;
    const std::shared_ptr<TimeManager> time = std::make_shared<TimeManager>();
    const std::shared_ptr<game::LivePlayer> player = std::make_shared<game::LivePlayer>(PackedTemplates());
    const std::shared_ptr<LevelCreatorManager> creator =
        std::make_shared<LevelCreatorManager>([] { return ServiceCaller(); }, Random(3));
};

std::string Variety(int seed, int days) {
    std::string table =
        fmt::format("{} days{:>33} {:>16} {:>22}\n", days, "first board again", "boards again", "clues within a week");
    for (const std::string size : {"Easy", "Medium", "Hard"}) {
        const SeenBoards seen = DailyPlayer(seed).Play(size, days);
        table += fmt::format("{:24} {} {:>20} %\n", "all " + size, seen.Summarise(),
                             100 * seen.cluesRepeatedInAWeek / std::max(1, seen.clueCount));
    }
    const SeenBoards mixed = DailyPlayer(seed).Play("", days), withFriend = DailyPlayer(seed).Play("", days, true),
                     themed = DailyPlayer(seed).PlayThemes(days);
    table += fmt::format("{:24} {}\n{:24} {}\n{:24} {}\n", "sizes mixed", mixed.Summarise(), "the same with a friend",
                         withFriend.Summarise(), "easy boards of a theme", themed.Summarise());
    EXPECT_TRUE(mixed.firstRepeatDay < 0 || mixed.firstRepeatDay >= 365) << "no board is repeated within a year";
    EXPECT_TRUE(themed.firstRepeatDay < 0 || themed.firstRepeatDay >= 180)
        << "no board of a theme is repeated within half a year";
    const auto jumble = ReadWordJumbleData(ReadAllText(PackedContentFolder() / wordJumbleFile).value_or(""));
    return table + fmt::format("word jumbles for {} weeks", jumble ? jumble->puzzles.size() : 0);
}

const Trial variety("variety", 6, 400, &Variety);

} // namespace
} // namespace client
