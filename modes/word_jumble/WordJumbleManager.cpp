#include "modes/word_jumble/WordJumbleManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "content/PackedContent.h"
#include "modes/word_jumble/WordJumbleRules.h"
#include "platform/core/Files.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "ui/BaseScene.h"
#include "ui/UIManager.h"

namespace client {

void WordJumbleManager::Init() {
    const auto text = platform::ReadFile(PackedContentFolder() / wordJumbleFile);
    auto parsed = text ? ReadWordJumbleData(*text) : std::unexpected(text.error());
    if (parsed)
        data = std::move(*parsed);
    else
        logger.Error("{}: {}", wordJumbleFile, parsed.error());
}

bool WordJumbleManager::IsActive() const {
    return GameState::Player && Feature::IsUnlocked(game::KnownETs::FeatureWordJumble) &&
           game::WordJumbleWeek(*GameState::Player, GameTime::Now()).puzzle_index() < int(data.puzzles.size());
}

bool WordJumbleManager::CanPlayToday() const {
    const auto now = GameTime::Now();
    return IsActive() &&
           !game::IsJumbleRoundCompleted(game::WordJumbleWeek(*GameState::Player, now), game::WordJumbleRound(now));
}

std::string WordJumbleManager::TodaysPicture() const {
    const auto now = GameTime::Now();
    const auto& puzzle = data.puzzles.at(size_t(game::WordJumbleWeek(*GameState::Player, now).puzzle_index()));
    const int round = game::WordJumbleRound(now);
    return round == game::jumblePhraseRound ? JumblePhrasePicture(puzzle.icon)
                                            : JumbleWordPicture(puzzle.rounds.at(size_t(round)).word);
}

platform::Task<bool> WordJumbleManager::BeginToday() {
    if (!CanPlayToday()) co_return false;
    Stats::Count(game::WordJumbleRound(GameTime::Now()) == game::jumblePhraseRound
                     ? StatsAction::jumble_weekly_puzzle_play
                     : StatsAction::jumble_daily_puzzle_play);
    co_await Enqueue(game::CreateWordJumbleStartCommand());
    co_return true;
}

platform::Task<void> WordJumbleManager::Play() {
    const ReentrancyGuard guard(isStarting);
    if (!guard || !co_await BeginToday()) co_return;
    if (auto* scene = ServiceLocator::UI->ActiveScene()) co_await scene->BeginShowScreenAsync("WordJumbleView");
}

const game::WordJumbleState& WordJumbleManager::Week() { return GameState::Player->record.word_jumble_state(); }

const WordJumbleData::Puzzle& WordJumbleManager::GetPuzzleData() const {
    return data.puzzles.at(size_t(Week().puzzle_index()));
}

bool WordJumbleManager::IsPhraseRound() const { return Week().last_started_round_index() == game::jumblePhraseRound; }

bool WordJumbleManager::IsRoundCompleted() const {
    return game::IsJumbleRoundCompleted(Week(), Week().last_started_round_index());
}

const WordJumbleData::Round* WordJumbleManager::GetPuzzleRoundData() const {
    return IsPhraseRound() ? nullptr : &GetPuzzleData().rounds.at(size_t(Week().last_started_round_index()));
}

std::vector<std::string> WordJumbleManager::GetCompletedRoundLetters() const {
    const auto& week = Week();
    std::vector<std::string> letters;
    const auto& rounds = GetPuzzleData().rounds;
    for (int round = 0; round < int(rounds.size()); ++round)
        for (const int index : rounds[size_t(round)].letterIndices) {
            const bool isRevealed = Contains(week.revealed_indices(), int(letters.size()));
            if (isRevealed || game::IsJumbleRoundCompleted(week, round))
                letters.push_back(rounds[size_t(round)].word.substr(size_t(index), 1));
            else
                letters.emplace_back(round < week.last_started_round_index() ? "?" : "");
        }
    return letters;
}

int WordJumbleManager::RoundOfLetter(int letterIndex) const {
    const auto& rounds = GetPuzzleData().rounds;
    int round = 0;
    for (; round < int(rounds.size()); ++round)
        if ((letterIndex -= int(rounds[size_t(round)].letterIndices.size())) < 0) break;
    return round;
}

const WordJumbleManager& Jumble() { return *ServiceLocator::WordJumble; }

} // namespace client
