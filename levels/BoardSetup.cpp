#include "levels/BoardSetup.h"

#include "app/util/Lists.h"
#include "levels/LetterBag.h"
#include "platform/core/Log.h"

namespace game {

namespace {

const platform::Log setupLog("client.QuibbletLevelTemplateManager");

constexpr int MultiplierAmount = 2, GoalMultiplierCount = 3, BonusAmount = 5, GoalBonusAmount = 2;
constexpr int DeveloperMatchRemainingTiles = 7, developerScore = 600, developerTray = 4;

bool IsEasy(const BoardSetup& setup) { return setup.difficulty == "Easy"; }
bool IsMini(const BoardSetup& setup) { return setup.difficulty == "Mini"; }

/// Whether two bonus cells are in the same row or column, or touch at a corner.
bool IsTooNear(Cell one, Cell other) {
    return one.row == other.row || one.col == other.col ||
           (std::abs(one.row - other.row) == 1 && std::abs(one.col - other.col) == 1);
}

int GetTargetSeasonalTileCount(const std::string& difficulty, client::Random& random) {
    if (difficulty == "Easy") return random.Next(4, 6);
    if (difficulty == "Medium") return random.Next(6, 8);
    if (difficulty == "Hard") return random.Next(9, 12);
    return 0;
}

class BoardBuilder {
public:
    BoardBuilder(QuibbletGameState& state, const BoardSetup& setup, client::Random& random)
        : state(state), setup(setup), random(random), cells(BoardGrid(state).OpenCells()) {}

    void Build() {
        state.set_difficulty(setup.difficulty);
        state.set_current_player_move(setup.player);
        const BoardGrid grid(state);
        for (const Cell cell : cells) state.add_remaining_letters(grid.Find(cell)->letter);
        if (setup.wackyMode && setup.wackyMode->bonus_on_all_tiles())
            AddBonusEverywhere();
        else if (setup.hasBonusCells && setup.difficulty != "Tutorial" && setup.difficulty != "Demo" && !IsMini(setup))
            AddBonusCells();
        if (setup.hasSeasonalCells && !setup.wackyMode) AddSeasonalCells();
        for (const auto id : {setup.player, setup.opponent}) state.add_players()->set_player_id(id);
        for (const Cell cell : setup.prefilledCells) FillCell(grid, cell);
        if (IsMini(setup) && setup.prefilledCells.empty()) LeaveCellsForOneTray(grid);
        if (setup.winningDevGame || setup.losingDevGame) PrepareDeveloperMatch(grid);
        client::Shuffle(*state.mutable_remaining_letters(), random);
        if (!setup.openingTray.empty()) DealOpeningTray();
    }

private:
    /// Chooses random bonus cells. No two of them are in the same row or column, or touch at a corner. Makes several
    /// attempts, because the first cells may leave no room for the last ones.
    std::vector<Cell> ChooseBonusCells(std::size_t count) {
        std::vector<Cell> best;
        for (int attempt = 0; attempt < 20 && best.size() < count; ++attempt) {
            std::vector<Cell> chosen;
            auto candidates = cells;
            while (chosen.size() < count && !candidates.empty()) {
                const Cell cell = chosen.emplace_back(client::PickRandom(candidates, random));
                std::erase_if(candidates, [&](Cell other) { return IsTooNear(cell, other); });
            }
            if (chosen.size() > best.size()) best = std::move(chosen);
        }
        return best;
    }

    void AddBonusCells() {
        const int reduction = IsEasy(setup) ? 1 : 0, multipliers = GoalMultiplierCount - reduction;
        bonusCells = ChooseBonusCells(multipliers + GoalBonusAmount - reduction);
        for (const Cell cell : bonusCells)
            if (state.multipliers_size() < multipliers)
                SetPosition(*state.add_multipliers(), cell).set_multiplier_amount(MultiplierAmount);
            else
                SetPosition(*state.add_bonuses(), cell).set_bonus_amount(BonusAmount);
    }

    void AddBonusEverywhere() {
        for (const Cell cell : cells) {
            const int roll = random.Next(100);
            int cumulativeChance = 0;
            const auto& table = setup.wackyMode->bonus_configs();
            const auto drawnBonus = std::ranges::find_if(
                table, [&](const auto& bonus) { return (cumulativeChance += bonus.chance()) > roll; });
            if (drawnBonus == table.end()) continue;
            if (drawnBonus->type() == WackyModeMatchConfigBonus::Mult)
                SetPosition(*state.add_multipliers(), cell).set_multiplier_amount(drawnBonus->value());
            else
                SetPosition(*state.add_bonuses(), cell).set_bonus_amount(drawnBonus->value());
        }
    }

    void AddSeasonalCells() {
        auto candidates = cells;
        std::erase_if(candidates, [&](Cell cell) { return client::Contains(bonusCells, cell); });
        client::Shuffle(candidates, random);
        const int count = GetTargetSeasonalTileCount(setup.difficulty, random);
        for (const Cell cell : candidates | std::views::take(count)) SetPosition(*state.add_seasonal_tiles(), cell);
    }

    template <class Item> Item& SetPosition(Item& item, Cell cell) {
        item.set_tile_row(cell.row);
        item.set_tile_col(cell.col);
        return item;
    }

    void FillCell(const BoardGrid& grid, Cell cell) {
        const auto* boardCell = grid.Find(cell);
        if (!boardCell || boardCell->letter.empty()) return;
        TakeLetter(state, boardCell->letter);
        auto& letter = SetPosition(*state.add_placed_letters(), cell);
        letter.set_player_id(setup.player);
        letter.set_placed_on_turn(1);
    }

    /// Leaves only as many open cells as a tray has letters, so that the match can end with the first turn.
    void LeaveCellsForOneTray(const BoardGrid& grid) {
        auto openCells = cells;
        client::Shuffle(openCells, random);
        while (int(openCells.size()) > TraySize) FillCell(grid, client::Pop(openCells, 0));
    }

    void PrepareDeveloperMatch(const BoardGrid& grid) {
        state.set_is_developer_match(true);
        auto openCells = cells;
        client::Shuffle(openCells, random);
        while (int(openCells.size()) > DeveloperMatchRemainingTiles) FillCell(grid, client::Pop(openCells, 0));

        state.mutable_players(0)->set_score(setup.winningDevGame ? developerScore : 0);
        state.mutable_players(1)->set_score(setup.losingDevGame ? developerScore : 0);
        auto& opponent = *state.mutable_players(1);
        AddMissingSlots(opponent);
        for (const Cell cell : openCells | std::views::take(developerTray)) {
            const auto& letter = grid.Find(cell)->letter;
            TakeLetter(state, letter);
            AddLetter(opponent, letter);
        }
    }

    void DealOpeningTray() {
        auto& player = *state.mutable_players(0);
        AddMissingSlots(player);
        for (const auto& letter : LettersOf(setup.openingTray)) {
            // The letter is dealt even if the bag does not hold it, since the tutorial relies on it.
            if (!TakeLetter(state, letter)) setupLog.Error("FAILED TO REMOVE CURATED TRAY LETTER");
            AddLetter(player, letter);
        }
    }

    QuibbletGameState& state;
    const BoardSetup& setup;
    client::Random& random;
    std::vector<Cell> cells;
    std::vector<Cell> bonusCells;
};

} // namespace

void SetUpBoard(QuibbletGameState& state, const BoardSetup& setup, client::Random& random) {
    BoardBuilder(state, setup, random).Build();
}

} // namespace game
