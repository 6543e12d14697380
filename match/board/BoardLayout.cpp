#include "match/board/BoardLayout.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "cosmetics/CosmeticsManager.h"
#include "levels/Prefill.h"
#include "match/board/QuibbletsGameTile.h"
#include "match/rules/BoardThemes.h"
#include "match/rules/WackyMode.h"
#include "platform/scene/Assets.h"
#include "state/Flags.h"

namespace client {

using namespace platform;

namespace {

constexpr float tileSize = 138; // width and height of a tile in the tile's layout; the board scales the tiles to fit
constexpr Colour survivorColour = Colour::FromBytes(0x4B, 0x2E, 0x83);
constexpr float cellGap = 6, boardPadding = 14, stakesFrameWidth = 12;

/// Returns a text that identifies the words of a board, to detect when the board has changed.
std::string MakeWordsKey(const game::QuibbletGameState& state) {
    std::string words = fmt::format("{} {}", state.rows(), state.cols());
    for (const auto& word : state.hints())
        words += fmt::format("\n{} {} {} {} {} {}", word.answer(), word.row(), word.col(), word.is_vertical(),
                             word.hint(), word.icon());
    return words;
}

} // namespace

void BoardLayout::Describe(Description& d) {
    d.Bind<&BoardLayout::GameboardInner, &BoardLayout::GameboardCard, &BoardLayout::GameboardCover,
           &BoardLayout::HighStakesFrame, &BoardLayout::ThemedBackground>();
}

QuibbletsGameTile* BoardLayout::TileAt(game::Cell cell) const {
    // 1L avoids an overflow, since the opponent's client may send a huge row.
    const long index = (cell.row + 1L) * (cols + 1) + cell.col + 1;
    if (cell.row < -1 || cell.col < -1 || cell.col >= cols || index >= std::ssize(tiles)) return nullptr;
    return tiles[index];
}

std::vector<QuibbletsGameTile*> BoardLayout::TilesOf(const game::QuibbletHint& word) const {
    std::vector<QuibbletsGameTile*> wordTiles;
    for (int i = 0; i < int(game::LettersOf(word.answer()).size()); ++i)
        if (auto* tile = TileAt(game::LetterCell(word, i))) wordTiles.push_back(tile);
    return wordTiles;
}

QuibbletsGameTile* BoardLayout::ClueTileOf(const game::QuibbletHint& word) const {
    for (const auto& spot : ClueSpots(Model().State()))
        for (const int index : {spot.across, spot.down})
            if (index >= 0 && Model().State().hints(index).hint_id() == word.hint_id()) return TileAt(spot.cell);
    return nullptr;
}

void BoardLayout::LayoutGame(const game::QuibbletGameState& state) {
    if (Model().Match().IsMiniMatch()) Stats::Count(StatsAction::ftue_3x3_view);
    HighStakesFrame->SetActive(Model().Match().IsStakesMatch());
    shownWordsKey = MakeWordsKey(state);
    MakeTiles(state.rows(), state.cols());
    SetClues(state);
    SetLetters(state);
    SetTileThemes(state);
}

/// Returns the style of a player's tiles on the board; null for the default style.
static const game::AssetRef* FindTileStyle(std::int64_t playerId) {
    const auto& cosmetics = ServiceLocator::CosmeticsManager;
    return cosmetics && !CosmeticsManager::IsPlacedTileStyleHidden() ? cosmetics->GetCosmeticForPlayer(playerId)
                                                                     : nullptr;
}

void BoardLayout::UpdateLayout(const game::QuibbletGameState& state) {
    if (MakeWordsKey(state) != shownWordsKey) LayoutGame(state);
}

void BoardLayout::MakeTiles(int rows, int columns) {
    for (auto* tile : tiles) DestroyNow(Ref<Node>(*tile->node));
    tiles.clear();
    cols = columns;
    const game::AssetRef *myStyle = FindTileStyle(Model().MyPlayerId()),
                         *opponentStyle = FindTileStyle(Model().OpponentId());
    for (int row = -1; row < rows; ++row)
        for (int col = -1; col < cols; ++col) {
            auto& tile = *Assets::Get().Create("UI/Match/GameTile", &*GameboardCard)->Get<QuibbletsGameTile>();
            tile.node->SetName(fmt::format("Tile_{}_{}", row, col));
            tile.Init({row, col});
            tile.SetStyles(myStyle, opponentStyle);
            tiles.push_back(&tile);
        }
    FitToAvailableSpace();
}

void BoardLayout::OnFrame() {
    if (!tiles.empty() && GameboardInner->Size() != availableSize) FitToAvailableSpace(); // the window was resized
    UpdateCheat();
}

void BoardLayout::FitToAvailableSpace() {
    if (tiles.empty()) return;
    availableSize = GameboardInner->Size();
    // The board is as large as the screen allows. It has one more row above and one more column on the left, for clues.
    const float scale = Model().Match().IsMiniMatch() ? .8f : 1; // a mini match has few cells, which would be huge
    const float borderWidth = boardPadding + (HighStakesFrame->IsActive() ? stakesFrameWidth : 0);
    const Vec2 tileArea = availableSize * scale - Vec2{borderWidth, borderWidth} * 2;
    const float rows = float(tiles.size()) / float(cols + 1);
    const float cellPitch = std::min(tileArea.x / float(cols + 1), tileArea.y / rows);
    const Vec2 size{cellPitch * float(cols + 1), cellPitch * rows};
    GameboardCard->SetSize(size + Vec2{boardPadding, boardPadding} * 2);
    GameboardCover->SetSize(GameboardCard->Size());
    HighStakesFrame->SetSize(GameboardCard->Size() + Vec2{stakesFrameWidth, stakesFrameWidth} * 2);
    for (auto* tile : tiles) {
        const auto [row, col] = tile->Cell();
        tile->node->SetScale((cellPitch - cellGap) / tileSize);
        tile->node->SetAnchoredPosition(
            {(float(col) + 1.5f) * cellPitch - size.x / 2, size.y / 2 - (float(row) + 1.5f) * cellPitch});
    }
}

void BoardLayout::SetClues(const game::QuibbletGameState& state) {
    TileAt({-1, -1})->SetAsOrigin();
    for (const auto& spot : ClueSpots(state)) {
        auto* tile = TileAt(spot.cell);
        if (!tile) continue;
        tile->node->SetAsLastSibling(); // drawn on top of the other cells, since its arrows reach into the next cell
        const auto& word = state.hints(std::max(spot.across, spot.down));
        if (spot.across >= 0 && spot.down >= 0)
            tile->SetAsSplitHint(state.hints(spot.across), state.hints(spot.down));
        else
            tile->SetAsSimpleHint(word, Model().Match().GetMatchLocale());
    }
}

void BoardLayout::SetLetters(const game::QuibbletGameState& state) {
    const game::BoardGrid grid(state);
    const auto* season = FindSeason(Model().Match());
    for (auto* tile : tiles) {
        const auto* cell = grid.Find(tile->Cell());
        if (!cell || cell->letter.empty()) continue;
        tile->SetAnswerLetter(cell->letter);
        if (cell->multiplier > 0) tile->AttachMultiplier(cell->multiplier);
        if (cell->bonus > 0) tile->AttachBonus(cell->bonus);
        if (cell->isSeasonal && season)
            tile->AttachSeasonal(season->components().seasonal_achievement().seasonal_tile_icon());
    }
    isCheating = false;
    UpdateCheat();
}

void BoardLayout::UpdateCheat() {
    const bool isEnabled = (Model().State().is_developer_match() && !Model().Match().IsWithPerson()) ||
                           (GameState::Player && game::GetCounterValue(*GameState::Player, "letter_cheat") == 1);
    if (std::exchange(isCheating, isEnabled) == isEnabled) return;
    for (auto* tile : tiles)
        if (tile->IsLetterCell()) tile->ToggleCheat(isEnabled);
}

void BoardLayout::SetTileThemes(const game::QuibbletGameState& state) {
    const auto theme = FindBoardTheme(state.theme());
    const bool isSurvivor = Model().Match().LocalType == game::LocalMatchType::SurvivorMode;
    ThemedBackground->node->SetActive(theme || isSurvivor);
    ThemedBackground->SetColour(theme ? theme->Colour : survivorColour);
    ThemedBackground->SetOpacity(.55f);
    const auto* mode = WackyMode::GetMatchConfig(Model().Match());
    if (mode) TileAt({-1, -1})->SetThemeIcon(mode->icon_asset().path());
    if (!theme) return;
    TileAt({-1, -1})->SetThemeIcon(theme->Icon);
    for (const auto& word : state.hints())
        if (word.is_themed())
            for (auto* tile : TilesOf(word)) tile->SetTheme(&theme->TileColour);
}

void BoardLayout::ShowSolved(const game::QuibbletGameState& state, const game::QuibbletTurn* unseenTurn) {
    const std::int64_t myPlayerId = Model().MyPlayerId();
    for (auto* tile : tiles) tile->SetAsUnsolved();
    const auto prefilled = game::PrefilledCells(state);
    for (const auto& letter : state.placed_letters()) {
        auto* tile = TileAt(letter);
        if (!tile) continue;
        using enum QuibbletsGameTile::Owner;
        tile->SetAsSolved(prefilled.contains(tile->Cell())                                          ? Nobody
                          : GetPlayerIdForSolvedTile(state, tile->Cell(), myPlayerId) == myPlayerId ? Me
                                                                                                    : Opponent);
    }
    if (unseenTurn)
        for (const auto& letter : unseenTurn->letters_placed())
            if (auto* tile = TileAt(letter)) tile->SetAsUnsolved();
}

void BoardLayout::RevealTurnLetters(const LocalTurnState& turn) {
    for (const auto& letter : turn.RevealedLetters)
        if (auto* tile = TileAt({letter.Row, letter.Col})) tile->Reveal(letter.FullReveal);
    for (const auto& letter : turn.IncorrectLetters)
        if (auto* tile = TileAt({letter.Row, letter.Col})) tile->SetAsIncorrect(letter.Letter);
}

void BoardLayout::HideTurnLetters(const LocalTurnState& turn) {
    for (auto* tile : tiles) tile->HideReveal();
    for (const auto& letter : turn.IncorrectLetters)
        if (auto* tile = TileAt({letter.Row, letter.Col}); tile && !tile->IsSolved()) tile->SetAsUnsolved();
}

} // namespace client
