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

void SubmittedLetters::AddReturned(const std::vector<int>& wrong) {
    for (const int index : wrong) tray.returned.push_back(placements[index].letter);
}

std::vector<platform::Ref<QuibbletsPlaceableLetter>> SubmittedLetters::Views(const std::vector<int>& indices) const {
    std::vector<platform::Ref<QuibbletsPlaceableLetter>> found;
    for (const int index : indices) found.push_back(views[index]);
    return found;
}

std::vector<TurnShow::ReturnedLetter> SubmittedLetters::ViewsWithSlots(const std::vector<int>& wrong,
                                                                       const std::vector<int>& slots) const {
    std::vector<TurnShow::ReturnedLetter> returned;
    for (size_t i = 0; i < wrong.size(); ++i)
        if (slots[i] >= 0) returned.push_back({views[wrong[i]], slots[i]});
    return returned;
}

} // namespace client
