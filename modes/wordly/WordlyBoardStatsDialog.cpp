#include "modes/wordly/WordlyBoardStatsDialog.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "app/util/TimeFormat.h"
#include "platform/devices/Devices.h"
#include "platform/devices/SystemSheets.h"
#include "platform/net/HttpClient.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Devices;

namespace {
/// A word found at once took a second, not nothing.
std::string Shown(int seconds) { return FormatTime(std::chrono::seconds(std::max(seconds, 1)), 2); }
} // namespace

platform::Task<bool> WordlyBoardStatsDialog::Display(WordlyActiveBoardWord word) {
    auto parameters = std::make_shared<Parameters>();
    parameters->AssetName = "UI/Wordly/WordlyBoardStatsDialog";
    parameters->activeWord = std::move(word);
    return ShowForAnswer(std::move(parameters));
}

void WordlyBoardStatsDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&WordlyBoardStatsDialog::wordText, &WordlyBoardStatsDialog::timeText, &WordlyBoardStatsDialog::timeBestText,
           &WordlyBoardStatsDialog::playedText, &WordlyBoardStatsDialog::winPercText,
           &WordlyBoardStatsDialog::streakText, &WordlyBoardStatsDialog::streakBestText,
           &WordlyBoardStatsDialog::barItems, &WordlyBoardStatsDialog::OnShareClicked,
           &WordlyBoardStatsDialog::OnMailClicked, &WordlyBoardStatsDialog::OnSMSClicked,
           &WordlyBoardStatsDialog::OnCopyClicked>();
}

void WordlyBoardStatsDialog::Show() {
    const auto& word = ParametersAs<Parameters>().activeWord;
    const auto& boards = GameState::Player->record.wordly_board_states();
    const auto board = boards.find(word.gameBoardEtid);
    const auto stats = board == boards.end() ? game::WordlyBoardStats() : board->second.board_stats();
    const auto* state = WordlyManager::FindWordState(word);

    SafeSetText(wordText, ToUpper(word.word));
    SafeSetText(timeText, Shown(state ? state->play_time_ms() / 1000 : 0));
    SafeSetText(timeBestText, Shown(stats.play_time_best()));
    SafeSetText(playedText, std::to_string(stats.words_played()));
    const float share = stats.words_played() ? float(stats.words_completed()) / float(stats.words_played()) : 0;
    SafeSetText(winPercText, fmt::format("{:.0f}%", share * 100));
    SafeSetText(streakText, std::to_string(stats.win_streak()));
    SafeSetText(streakBestText, std::to_string(stats.win_streak_best()));
    ShowGraph(stats.completed_guess_counts());
}

void WordlyBoardStatsDialog::ShowGraph(const google::protobuf::RepeatedField<int>& counts) {
    std::vector<int> bars(barItems.size());
    for (int i = 0; i < counts.size() && !bars.empty(); ++i) bars[std::min<size_t>(i, bars.size() - 1)] += counts[i];
    const int most = bars.empty() ? 1 : std::max(1, std::ranges::max(bars));
    for (size_t i = 0; i < bars.size(); ++i) {
        SafeSetText(barItems[i].guessCountText, std::to_string(bars[i]));
        barItems[i].barFill->SetAnchors({0, 0}, {1, std::max(.06f, float(bars[i]) / float(most))});
    }
}

std::string WordlyBoardStatsDialog::ShareText(std::string_view source, bool isHtml) {
    return ServiceLocator::WordlyManager->GetShareString(ParametersAs<Parameters>().activeWord, source, isHtml);
}
void WordlyBoardStatsDialog::OnShareClicked() {
    Devices::Get().sheets.Share(Loc::alize("share_title"), ShareText("s"));
}
void WordlyBoardStatsDialog::OnMailClicked() {
    Devices::Get().sheets.ComposeMail({Loc::alize("share_title"), ShareText("e", true), true},
                                      Loc::alize("share_title"));
}
void WordlyBoardStatsDialog::OnSMSClicked() {
    Devices::Get().sheets.OpenUrl("sms:?body=" + platform::EscapeUrl(ShareText("p")));
}
void WordlyBoardStatsDialog::OnCopyClicked() { Devices::Get().sheets.CopyText(ShareText("c")); }

} // namespace client
