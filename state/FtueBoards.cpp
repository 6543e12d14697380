#include "state/FtueBoards.h"

#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/util/Lists.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerNames.h"
#include "state/PlayerStats.h"

namespace game {

namespace {

constexpr const char* miniBoard = "1680719645972730000";

struct CuratedBoards {
    const char* difficulty;
    const char* counter; // name of the counter of matches started at this difficulty
    std::array<const char*, 3> boards;
};

/// Hand-picked boards for a newcomer's first matches. The variant of the experiment CuratedLevelFTUE selects the entry:
/// variant 1 uses the first one.
constexpr std::array<CuratedBoards, 3> boardsByVariant{{
    {"Easy", "EasyMatchesStarted", {"1663084827914161000", "1663084893340193000", "1663084910150750000"}},
    {"Medium", "MediumMatchesStarted", {"1663087712560590000", "1663088001276551000", "1663088004754777000"}},
    {"Hard", "HardMatchesStarted", {"1663261193735947000", "1663261875720081000", "1663352627952885000"}},
}};
constexpr const CuratedBoards& hardBoards = boardsByVariant[2];
/// Boards for players who do not read English. Nearly all letters belong to a word whose clue is a picture.
constexpr CuratedBoards pictureBoards{
    "Easy", "EasyMatchesStarted", {"1663084827914161000", "pictures_2", "pictures_3"}};
constexpr CuratedBoards frenchBoards{
    "Hard", "HardMatchesStarted", {"1676574968422501000", "1676574987218645000", "1676575958281345000"}};

const CuratedBoards* ChosenBoards(const LivePlayer& player, const std::string& difficulty) {
    const int variant = GetExperimentVariant(player, ExperimentNames::CuratedLevelFTUE);
    if (variant < 1 || variant > int(boardsByVariant.size())) return nullptr;
    const CuratedBoards& chosen = boardsByVariant[variant - 1];
    return chosen.difficulty == difficulty ? &chosen : nullptr;
}

bool HasFewerBoards(const LivePlayer& player) {
    return GetExperimentVariant(player, ExperimentNames::FewerCuratedFTUEBoards) >= 1;
}

bool IsNew(const Player& player) { return CountStartedMatches(player) <= Newcomer::MatchesOnFirstBoards; }

/// Whether the player's language is English: the chosen one or, if none was chosen, that of the device.
bool IsEnglish() {
    const auto& preferences = client::ServiceLocator::Preferences;
    return preferences && preferences->IsEnglishPlayer() &&
           (preferences->HasLocaleSet() || platform::Devices::Get().host.Facts().Language() == "en");
}
bool GetsFrenchBoards(const LivePlayer& player) {
    const auto& preferences = client::ServiceLocator::Preferences;
    return preferences && preferences->Locale() == "fr" &&
           GetExperimentVariant(player, ExperimentNames::FrenchCuratedBoards) >= 1;
}

std::string BoardOf(const Player& player, const CuratedBoards& boardSet) {
    const int startedMatches = GetCounterValue(player, boardSet.counter);
    return startedMatches >= 0 && startedMatches < int(boardSet.boards.size()) ? boardSet.boards[startedMatches]
                                                                               : std::string();
}

} // namespace

bool ShouldGetFtueBoard(const LivePlayer& player, const std::string& difficulty) {
    const CuratedBoards* chosen = ChosenBoards(player, difficulty);
    if (!chosen || !IsNew(player)) return false;
    const int startedMatches = GetCounterValue(player, chosen->counter);
    return startedMatches >= 0 && startedMatches < (HasFewerBoards(player) ? 2 : 3);
}

int GetFtueMatchCount(const LivePlayer& player, const std::string& difficulty) {
    const CuratedBoards* boards = ChosenBoards(player, difficulty);
    if (!boards || CountStartedMatches(player) > 3) return -1;
    const int started = GetCounterValue(player, boards->counter);
    return started < (HasFewerBoards(player) ? 3 : 4) ? started : -1;
}

std::string GetNextFtueBoard(const LivePlayer& player, const std::string& difficulty) {
    if (GetExperimentVariant(player, ExperimentNames::CuratedLevelFTUE) < 1 || !IsNew(player)) return {};
    const bool isFrench = GetsFrenchBoards(player);
    if (!isFrench && !IsEnglish()) return {};
    if (!player.record.ftue_levels().empty()) return player.record.ftue_levels(0);
    if (isFrench) return difficulty == frenchBoards.difficulty ? BoardOf(player, frenchBoards) : std::string();

    if (GetExperimentVariant(player, ExperimentNames::MiniFTUEBoard) >= 1 &&
        GetCounterValue(player, "MiniMatchesStarted") == 0)
        return miniBoard;
    const CuratedBoards* chosen = ChosenBoards(player, difficulty);
    if (!chosen) return {};
    const std::string board = BoardOf(player, *chosen);
    return board == hardBoards.boards[2] && HasFewerBoards(player) ? std::string() : board;
}

std::string GetNextPictureBoard(const LivePlayer& player, const std::string& difficulty) {
    return !IsEnglish() && difficulty == pictureBoards.difficulty && ShouldGetFtueBoard(player, difficulty)
               ? BoardOf(player, pictureBoards)
               : std::string();
}

void CheckForRandomFTUELevels(LivePlayer& player) {
    if (GetExperimentVariant(player, ExperimentNames::RandomizedFTUELevels) < 0) return;
    if (!player.record.ftue_levels().empty() || CountStartedMatches(player) > 0) return;
    const bool isFrench = GetsFrenchBoards(player);
    if (!isFrench && !IsEnglish()) return;

    const auto& boardSet = isFrench ? frenchBoards : hardBoards;
    std::vector<std::string> boards(boardSet.boards.begin(), boardSet.boards.end());
    if (!isFrench && HasFewerBoards(player)) boards.pop_back();
    client::Shuffle(boards);
    if (const int miniVariant = GetExperimentVariant(player, ExperimentNames::MiniFTUEBoard);
        !isFrench && miniVariant >= 1) {
        if (miniVariant == 2) boards.clear();
        boards.insert(boards.begin(), miniBoard);
    }
    player.record.mutable_ftue_levels()->Assign(boards.begin(), boards.end());
}

void CheckForAndCompleteFTUEForOldUsers(const LivePlayer& player) {
    if (CheckFlag(player, Flag_FTUEComplete) || player.record.turns_completed() <= 30 ||
        CountStartedMatches(player) <= 10)
        return;
    platform::WrapErrors(client::Enqueue(CreateSetFlagCommand(Flag_FTUEComplete, 1)));
}

} // namespace game
