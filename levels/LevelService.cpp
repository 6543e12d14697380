#include "levels/LevelService.h"

#include "levels/BoardGrid.h"
#include "platform/core/Log.h"

namespace client {

namespace {

const platform::Log levelLog("client.LevelCreatorManager");

constexpr ServiceFormat LevelCreate{"/LevelCreate", "LevelCreatorAction", "DeviceModel"};
constexpr int maxBoardSize = 30;

/// Reads an integer from 0 to the maximum number of cells on a board. Returns none for any other value.
std::optional<int> ReadNumber(const json::object& object, std::string_view key) {
    const auto* value = object.if_contains(key);
    if (!value || !value->is_int64() || value->as_int64() < 0 || value->as_int64() > maxBoardSize * maxBoardSize)
        return std::nullopt;
    return int(value->as_int64());
}

std::string ReadText(const json::object& object, std::string_view key) {
    const auto* value = object.if_contains(key);
    return value && value->is_string() ? std::string(value->as_string()) : "";
}

std::expected<game::QuibbletHint, std::string> ReadHint(const json::value& value) {
    if (!value.is_object()) return std::unexpected("Hint not a dictionary");
    const auto& object = value.as_object();
    game::QuibbletHint hint;
    hint.set_answer(ReadText(object, "Answer"));
    if (hint.answer().empty()) return std::unexpected("Answer error");
    hint.set_hint(ReadText(object, "Hint"));
    hint.set_icon(ReadText(object, "Icon"));
    if (hint.hint().empty() && hint.icon().empty()) return std::unexpected("Hint & Icon error");
    const auto readFlag = [&](std::string_view key) {
        const auto* flag = object.if_contains(key);
        return flag && flag->is_bool() && flag->as_bool();
    };
    hint.set_is_themed(readFlag("IsThemed"));
    hint.set_is_vertical(readFlag("IsVertical"));
    if (const auto* flag = object.if_contains("IsVertical"); !flag || !flag->is_bool())
        levelLog.Error("IsVertical error");
    const auto row = ReadNumber(object, "Row"), col = ReadNumber(object, "Col"), id = ReadNumber(object, "HintId");
    if (!row) return std::unexpected("Row error");
    if (!col) return std::unexpected("Col error");
    if (!id) return std::unexpected("HintId error");
    hint.set_row(*row);
    hint.set_col(*col);
    hint.set_hint_id(*id);
    return hint;
}

/// Returns the fault that prevents players from completing the board; an empty text if there is none.
std::string FindGridFault(const game::QuibbletGameState& state) {
    std::map<game::Cell, std::string> letters;
    for (const auto& hint : state.hints()) {
        const auto answer = game::LettersOf(hint.answer());
        for (int i = 0; i < int(answer.size()); ++i) {
            const auto cell = game::LetterCell(hint, i);
            if (cell.row >= state.rows() || cell.col >= state.cols()) return hint.answer() + " leaves the board";
            const auto [existing, isNew] = letters.try_emplace(cell, answer[i]);
            if (!isNew && !game::IsSameLetter(existing->second, answer[i]))
                return hint.answer() + " disagrees with another word";
        }
    }
    for (const auto& hint : state.hints())
        if (letters.contains(game::ClueCell(hint))) return "the clue of " + hint.answer() + " covers a letter";
    return letters.empty() ? "there are no words" : "";
}

} // namespace

std::expected<game::QuibbletGameState, std::string> ReadServiceLevel(const json::object& level) {
    game::QuibbletGameState state;
    state.set_level_id(ReadText(level, "LevelId"));
    if (state.level_id().empty()) return std::unexpected("LevelId null");
    const auto cols = ReadNumber(level, "Cols"), rows = ReadNumber(level, "Rows");
    if (!cols || *cols > maxBoardSize) return std::unexpected("Cols error");
    if (!rows || *rows > maxBoardSize) return std::unexpected("Rows error");
    state.set_cols(*cols);
    state.set_rows(*rows);
    state.set_theme(ReadText(level, "Theme"));
    const auto* hints = level.if_contains("Hints");
    if (!hints || !hints->is_array()) return std::unexpected("Hints null");
    for (const auto& value : hints->as_array()) {
        auto hint = ReadHint(value);
        if (!hint) return std::unexpected(hint.error());
        *state.add_hints() = std::move(*hint);
    }
    if (const auto fault = FindGridFault(state); !fault.empty()) return std::unexpected(fault);
    return state;
}

platform::Task<std::optional<game::QuibbletGameState>> RequestLevel(ServiceCaller caller, LevelRequest request) {
    request.RecentLevels.resize(std::min(request.RecentLevels.size(), size_t(2000)));
    const std::string requestSummary =
        fmt::format("difficulty {} locale {} theme {}", request.Difficulty, request.Locale, request.Theme);
    const json::value noTheme; // null, which solo requests send for the theme and for the level id
    const auto response = co_await CallService(LevelCreate, std::move(caller), "LevelCreator", "CreateLevel",
                                               {{"Env", "prod"},
                                                {"Locale", request.Locale},
                                                {"Difficulty", request.Difficulty},
                                                {"RecentLevels", json::value_from(request.RecentLevels)},
                                                {"Theme", request.IsSolo ? noTheme : json::value(request.Theme)},
                                                {"ForceLevelId", request.IsSolo ? noTheme : json::value("")}});
    if (!response.Successful) {
        levelLog.Error("Create{}Level failed with code {} {}", request.IsSolo ? "Solo" : "", response.ErrorCode,
                       requestSummary);
        co_return std::nullopt;
    }
    const auto* level = response.Members.if_contains("Level");
    auto state = ReadServiceLevel(level && level->is_object() ? level->as_object() : json::object());
    if (state) co_return std::move(*state);
    levelLog.Error("{} ({})", state.error(), requestSummary);
    co_return std::nullopt;
}

} // namespace client
