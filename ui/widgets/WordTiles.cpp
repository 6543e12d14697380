#include "ui/widgets/WordTiles.h"

#include "app/util/Culture.h"
#include "app/util/Unicode.h"
#include "platform/draw/Text.h"

namespace client {

void WordTiles::SetWord(const std::string& word) {
    for (const auto& tile : tiles) platform::Destroy(tile);
    tiles.clear();
    for (const char16_t letter : ToUtf16(ToUpper(word))) {
        auto& tile = platform::Copy(*tileTemplate, node.Get());
        tile.SetActive(true);
        tile.Find("caption")->Get<platform::Text>()->SetText(ToUtf8({&letter, 1}));
        tiles.push_back(tile);
    }
}

} // namespace client
