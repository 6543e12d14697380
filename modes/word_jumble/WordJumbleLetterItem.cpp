#include "modes/word_jumble/WordJumbleLetterItem.h"

#include "app/util/Culture.h"
#include "platform/motion/Move.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Ease;
using platform::Seconds;
using namespace std::chrono_literals;

namespace {
constexpr Seconds letterFade{.3};
}

void WordJumbleLetterItem::Describe(platform::Description& d) {
    d.Bind<&WordJumbleLetterItem::container, &WordJumbleLetterItem::selected, &WordJumbleLetterItem::stateSwitch,
           &WordJumbleLetterItem::typeSwitch, &WordJumbleLetterItem::statusSwitch, &WordJumbleLetterItem::enteredLetter,
           &WordJumbleLetterItem::hintLetter>();
    d.Optional<&WordJumbleLetterItem::OnClicked>();
}

void WordJumbleLetterItem::Reset() {
    statusSwitch->SetState("default");
    SetSpecial(false);
    SetHintLetter("");
    SetEnteredLetter("");
}

void WordJumbleLetterItem::SetEnteredLetter(const std::string& value) {
    letter = value;
    SafeSetText(enteredLetter, ToUpper(letter));
    stateSwitch->SetState(letter == "?" ? "missed" : !letter.empty() ? "entered" : !hint.empty() ? "hint" : "blank");
}

void WordJumbleLetterItem::SetHintLetter(const std::string& value) {
    hint = value;
    SafeSetText(hintLetter, ToUpper(hint));
    SetEnteredLetter(letter);
}

void WordJumbleLetterItem::SetUsed(bool isUsed) {
    SetEnteredLetter(letter);
    SafeSetText(hintLetter, ToUpper(isUsed ? letter : hint));
    if (isUsed) stateSwitch->SetState("hint");
}

void WordJumbleLetterItem::SetCorrect() { WrapErrors(statusSwitch->SetStateFade("correct", letterFade)); }

platform::Task<void> WordJumbleLetterItem::PlayInvalidAnim() {
    WrapErrors(statusSwitch->SetStateFade("incorrect", letterFade));
    co_await platform::MoveXTo(*container, 15, {Seconds(.1), Ease::InOutQuad});
    co_await platform::MoveXTo(*container, -15, {Seconds(.15), Ease::InOutQuad});
    co_await platform::MoveXTo(*container, 0, {Seconds(.1), Ease::InOutQuad});
    co_await platform::Wait(500ms);
    co_await statusSwitch->SetStateFade("default", letterFade);
}

// --- The answer

void WordJumbleAnswer::Describe(platform::Description& d) {
    d.Bind<&WordJumbleAnswer::letterTileTemplate>();
    d.Optional<&WordJumbleAnswer::maxTileSize, &WordJumbleAnswer::gap, &WordJumbleAnswer::space>();
}

std::vector<std::string> WordJumbleAnswer::BreakIntoLines(const std::string& phrase) {
    const auto letters = phrase.size() - size_t(std::ranges::count(phrase, ' '));
    const size_t lettersPerLine = std::max<size_t>(letters / 2, 6);
    std::vector<std::string> lines(1);
    size_t count = 0;
    for (const auto part : std::views::split(phrase, ' ')) {
        const std::string word(part.begin(), part.end());
        count += word.size();
        if (!lines.back().empty() && lines.size() == 1 && count >= lettersPerLine) lines.emplace_back();
        lines.back() += (lines.back().empty() ? "" : " ") + word;
    }
    return lines;
}

void WordJumbleAnswer::Setup(const std::string& phrase) {
    for (const auto& tile : tiles) platform::Destroy(tile->node);
    tiles.clear();
    const auto lines = BreakIntoLines(phrase);
    const auto spacesIn = [](const std::string& line) { return float(std::ranges::count(line, ' ')); };
    float size = maxTileSize;
    for (const auto& line : lines) {
        const float letters = float(line.size()) - spacesIn(line);
        size = std::min(size, (node->Size().x + gap - spacesIn(line) * space) / letters - gap);
    }
    for (size_t i = 0; i < lines.size(); ++i) {
        const float spaces = spacesIn(lines[i]), letters = float(lines[i].size()) - spaces;
        float x = -(letters * (size + gap) - gap + spaces * space) / 2 + size / 2;
        const float y = (float(lines.size() - 1) / 2 - float(i)) * (size + 2 * gap);
        for (const char letter : lines[i]) {
            if (letter == ' ') {
                x += space;
                continue;
            }
            auto& tile = platform::Copy(*letterTileTemplate->node, node.Get());
            tile.SetActive(true);
            tile.SetAnchoredPosition({x, y});
            tile.SetScale(size / letterTileTemplate->node->Size().x);
            tiles.emplace_back(*tile.Get<WordJumbleLetterItem>())->Reset();
            x += size + gap;
        }
    }
}

} // namespace client
