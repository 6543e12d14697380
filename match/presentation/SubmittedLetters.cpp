#include "match/presentation/SubmittedLetters.h"

#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/TurnLetters.h"

namespace client {

SubmittedLetters::SubmittedLetters(const TurnLetters& letters) {
    for (const auto& letter : letters.AllLetters()) {
        switch (letter->place.kind) {
        case LetterPlace::Tile:
            views.push_back(letter);
            placements.push_back({letter->Letter(), letter->place.cell});
            break;
        case LetterPlace::Trash: tray.trashed.push_back(letter->Letter()); break;
        default:
            auto& slot = tray.kept.emplace_back();
            slot.set_letter(letter->Letter());
            slot.set_slot_index(letter->place.slot);
        }
    }
}

void SubmittedLetters::AddReturned(const std::vector<int>& wrongIndices) {
    for (const int index : wrongIndices) tray.returned.push_back(placements[index].letter);
}

std::vector<platform::Ref<QuibbletsPlaceableLetter>> SubmittedLetters::Views(const std::vector<int>& indices) const {
    std::vector<platform::Ref<QuibbletsPlaceableLetter>> foundViews;
    for (const int index : indices) foundViews.push_back(views[index]);
    return foundViews;
}

std::vector<TurnScoreAnimation::ReturnedLetter>
SubmittedLetters::ViewsWithSlots(const std::vector<int>& wrongIndices, const std::vector<int>& traySlots) const {
    std::vector<TurnScoreAnimation::ReturnedLetter> returned;
    for (size_t i = 0; i < wrongIndices.size(); ++i)
        if (traySlots[i] >= 0) returned.push_back({views[wrongIndices[i]], traySlots[i]});
    return returned;
}

} // namespace client
