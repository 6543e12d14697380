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
constexpr size_t keptByService = 40; // number of recent boards that the service stores for each player

/// The boards and clues that the player has seen so far. Each has the last day on which it appeared.
struct Met {
    std::map<std::string, int> boards;
    std::map<std::pair<std::string, std::string>, int> clues; // the key is the clue's answer and its text or picture
    int count = 0, again = 0, firstAgain = -1, countOfClues = 0, cluesWithinAWeek = 0;

    void Meet(const game::QuibbletGameState& board, int day) {
        MeetBoard(board.level_id(), day);
        for (const auto& hint : board.hints()) {
            const auto [known, isNew] =
                clues.try_emplace({hint.answer(), hint.icon().empty() ? hint.hint() : hint.icon()}, day);
            ++countOfClues;
            cluesWithinAWeek += !isNew && day - std::exchange(known->second, day) < 7;
        }
    }
    void MeetBoard(const std::string& id, int day) {
        ++count;
        if (boards.insert_or_assign(id, day).second) return;
        ++again;
        if (firstAgain < 0) firstAgain = day;
    }
    std::string Summarise() const {
        return fmt::format("{:>12} {:>14} %", firstAgain < 0 ? "none" : fmt::format("day {}", firstAgain + 1),
                           100 * again / std::max(1, count));
    }
};

/// A simulated player who plays thirteen matches and a solo crossword every evening. Measures how soon boards and clues
/// repeat.
class Regulars {
public:
    explicit Regulars(int seed) : random(seed) {
        platform::Devices::Use({folder.Path()});
        ServiceLocator::Time = time;
        ServiceLocator::LevelTemplates =
            std::make_shared<QuibbletLevelTemplateManager>(PackedContentFolder(), folder.Path(), Random(seed));
        if (!ServiceLocator::LevelTemplates->Init().Result()) throw std::runtime_error("there are no levels");
        InitializeExperiments(*player, "{}");
        game::SetCounter(*player, "MatchesStarted", 200);
        GameState::Player = player;
    }
    ~Regulars() {
        GameState::Player = nullptr;
        ServiceLocator::LevelTemplates = nullptr;
        ServiceLocator::Time = nullptr;
    }

    /// Plays boards of one size, or of random sizes if `size` is empty. With `hasFriend`, every second match is against
    /// the same friend, and either player's device may create the board.
    Met Play(const std::string& size, int days, bool hasFriend = false) {
        // Recent boards stored on the player's device and on the friend's device.
        std::array<std::string, 2> devices;
        // Recent boards that the service stores for both players, newest first.
        std::array<std::vector<std::string>, 2> ofService;
        Met met;
        for (int day = 0; day < days; ++day) {
            BeginDay(day);
            const auto deal = [&](int who, bool isTogether) {
                auto& preferences = platform::Devices::Get().store.preferences;
                preferences.SetString("RecentLevels", devices[who]);
                auto recent = ofService[who];
                if (isTogether) std::ranges::copy(ofService[1 - who], std::back_inserter(recent));
                auto board = Deal(size.empty() ? AnySize() : size, std::move(recent));
                devices[who] = preferences.GetString("RecentLevels");
                for (const int player : {0, 1}) {
                    if (player != who && !isTogether) continue;
                    preferences.SetString("RecentLevels", devices[player]);
                    RememberLevel(board.level_id());
                    devices[player] = preferences.GetString("RecentLevels");
                    ofService[player].insert(ofService[player].begin(), board.level_id());
                    ofService[player].resize(std::min(ofService[player].size(), keptByService));
                    if (player == 0) met.Meet(board, day);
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
            platform::Devices::Get().store.preferences.SetString("RecentLevels", devices[0]);
            const auto solo = creator->CreateSoloLevel(size.empty() ? AnySize() : size, "en-US");
            met.MeetBoard(solo.Result()->level_template_id(), day);
            devices[0] = platform::Devices::Get().store.preferences.GetString("RecentLevels");
        }
        return met;
    }

    /// Plays the themed board of each day.
    Met PlayThemes(int days) {
        Met met;
        for (int day = 0; day < days; ++day) {
            BeginDay(day);
            const auto board =
                creator->CreatePracticeLevel({.player = 7, .difficulty = "EasyThemed"}, "en-US",
                                             game::ThemeOfDay(game::ThemedDailyTuning(*player), GameTime::Now()));
            met.MeetBoard(board.Result()->level_id(), day);
        }
        return met;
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
        const Met met = Regulars(seed).Play(size, days);
        table += fmt::format("{:24} {} {:>20} %\n", "all " + size, met.Summarise(),
                             100 * met.cluesWithinAWeek / std::max(1, met.countOfClues));
    }
    const Met mixed = Regulars(seed).Play("", days), withFriend = Regulars(seed).Play("", days, true),
              themed = Regulars(seed).PlayThemes(days);
    table += fmt::format("{:24} {}\n{:24} {}\n{:24} {}\n", "sizes mixed", mixed.Summarise(), "the same with a friend",
                         withFriend.Summarise(), "easy boards of a theme", themed.Summarise());
    EXPECT_TRUE(mixed.firstAgain < 0 || mixed.firstAgain >= 365) << "no board is repeated within a year";
    EXPECT_TRUE(themed.firstAgain < 0 || themed.firstAgain >= 180)
        << "no board of a theme is repeated within half a year";
    const auto jumble = ReadWordJumbleData(ReadAllText(PackedContentFolder() / wordJumbleFile).value_or(""));
    return table + fmt::format("word jumbles for {} weeks", jumble ? jumble->puzzles.size() : 0);
}

const Trial variety("variety", 6, 400, &Variety);

} // namespace
} // namespace client
