#include "modes/solo/board/SoloPowerups.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "modes/solo/rules/SoloCommands.h"
#include "platform/core/Log.h"
#include "services/reporting/AdjustManager.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "state/ResourceConversion.h"
#include "state/Resources.h"

namespace client {

using game::FeatureHooks;
using platform::Task;

namespace {

const platform::Log powerupLog("client.SoloGridGame");
constexpr const char* source = "SoloUsePowerup";

/// Increments a counter, and decrements it in the destructor.
class ScopedCount {
public:
    explicit ScopedCount(int& count) : count(count) { ++count; }
    ~ScopedCount() { --count; }
    ScopedCount(const ScopedCount&) = delete;

private:
    int& count;
};

/// Returns up to `count` random cells to reveal: first empty cells, then cells with a wrong letter.
std::vector<int> RandomCellsToReveal(const game::SoloBoard& board, int count) {
    std::vector<int> cells, wrongCells;
    for (int i = 0; i < board.cell_states_size(); ++i) {
        const auto& cell = game::CellAt(board, i);
        if (!game::IsLetterCell(cell)) continue;
        if (cell.entered_letter().empty()) cells.push_back(i);
        if (game::IsWrong(cell)) wrongCells.push_back(i);
    }
    Shuffle(cells);
    Shuffle(wrongCells);
    cells.insert(cells.end(), wrongCells.begin(), wrongCells.end());
    cells.resize(std::min(int(cells.size()), count));
    return cells;
}

} // namespace

std::optional<ResourcePrice> SoloPowerupPrice(int etid) {
    const auto now = GameTime::Now();
    if (game::GetResourceValue(*GameState::Player, etid, now) > 0) return ResourcePrice{1, etid};
    const auto offer = game::GetResourceOffer(*GameState::Player, etid, 1, now, KnownETs::Coins);
    if (!offer) return std::nullopt;
    return ResourcePrice{offer->CurrencyToPayAmount, offer->CurrencyToPayEtid};
}

void SoloPowerups::Init(SoloGridGame& board, std::function<void()> gameOver) {
    platform::Object* const taskOwners[] = {this};
    CancelTasks(taskOwners);
    grid = board;
    onGameOver = std::move(gameOver);
}

std::optional<std::vector<int>> SoloPowerups::ChooseCells(int etid) {
    const auto* powerup = ET::Find<game::SoloPowerupComponent>(etid);
    if (!powerup) {
        powerupLog.Error("powerup etid {} missing powerup component", etid);
        return std::nullopt;
    }
    const auto& board = grid->Board();
    std::vector<int> cells;
    switch (powerup->type()) {
    case game::SoloPowerupType_RevealWrong:
        return game::IsRevealWrongActive(board) ? std::nullopt : std::optional(cells);
    case game::SoloPowerupType_RevealLetters: cells = RandomCellsToReveal(board, powerup->int_param()); break;
    case game::SoloPowerupType_RevealHint: {
        const auto& hint = board.hints(grid->SelectedHint());
        cells = CellsOf(board, hint);
        const auto isEmpty = [&](int cell) { return game::CellAt(board, cell).entered_letter().empty(); };
        if (std::ranges::none_of(cells, isEmpty) && !game::IsFull(board)) {
            // The selected word has no empty cell. Selects the next clue instead of using the power-up.
            grid->OnClueRight();
            return std::nullopt;
        }
        if (hint.is_solved()) return std::nullopt;
        break;
    }
    default: powerupLog.Error("powerup etid {} has unset power up type", etid);
    }
    return cells.empty() ? std::nullopt : std::optional(cells);
}

Task<std::optional<UsedPowerup>> SoloPowerups::PayAndApply(int etid, PowerupPayment payment) {
    if (IsProcessingInput() || grid->Board().is_complete()) co_return std::nullopt;
    const ScopedCount work(activeUses);
    UsedPowerup usedPowerup{etid};
    if (auto cells = ChooseCells(etid))
        usedPowerup.cells = std::move(*cells);
    else
        co_return std::nullopt;

    const bool isFree = payment != PowerupPayment::StockOrCoins;
    auto command = game::CreateSoloGameUsePowerupCommand(etid, grid->BoardId(), usedPowerup.cells, isFree, source);
    std::vector<game::PlayerCommandResult> results;
    if (payment == PowerupPayment::Nothing) {
        results.push_back(co_await Enqueue(std::move(command)));
    } else if (payment == PowerupPayment::Video) {
        const auto watched =
            co_await FeatureHooks::WatchRewardedVideo({.Reason = fmt::format("W2E powerup etid {} prompt", etid),
                                                       .Placement = "powerup prompt",
                                                       .RewardedAmount = -1,
                                                       .Reward = {std::move(command)}});
        if (!watched) co_return std::nullopt;
        if (ServiceLocator::Adjust) ServiceLocator::Adjust->LogEvent("rewarded_ad");
        results = watched.Given;
    } else {
        PaidOffer offer;
        offer.Price = [etid] { return SoloPowerupPrice(etid); };
        // Sends no separate payment, since this command charges the price itself.
        offer.Buy = [command](ResourcePrice) { return std::vector{command}; };
        offer.OpenShop = [] { return FeatureHooks::OpenSoloShop(game::ShoppingContext::Coins); };
        auto paid = co_await Pay(offer);
        if (!paid) co_return std::nullopt;
        results = std::move(paid.Answers);
    }
    if (!results.empty()) usedPowerup.result = results.front().solo_game_use_powerup().result();
    if (usedPowerup.result.game_complete()) grid->ReportSolved();
    co_return usedPowerup;
}

Task<void> SoloPowerups::Show(UsedPowerup usedPowerup, platform::Ref<platform::Node> from) {
    const ScopedCount work(activeUses);
    WrapErrors(FeatureHooks::ScoreAchievements(game::UseSoloPowerup, {}));
    if (usedPowerup.cells.empty())
        grid->RenderAll();
    else if (from)
        co_await grid->FlyLetters(usedPowerup.cells, {usedPowerup.cells.size(), from}, {});
    else
        co_await grid->ShowRevealedLetters(usedPowerup.cells);
    grid->CelebrateWords(usedPowerup.result.hint_solved_ids());
    if (usedPowerup.result.game_complete() && onGameOver) onGameOver();
}

Task<void> SoloPowerups::Use(int etid, PowerupPayment payment, platform::Ref<platform::Node> from) {
    if (auto usedPowerup = co_await PayAndApply(etid, payment)) co_await Show(std::move(*usedPowerup), from);
}

} // namespace client
