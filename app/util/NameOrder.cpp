#include "app/util/NameOrder.h"

#include <memory>
#include <unicode/coll.h>

namespace client {

bool SortsBefore(std::string_view name, std::string_view other) {
    UErrorCode status = U_ZERO_ERROR;
    static const std::unique_ptr<icu::Collator> order(icu::Collator::createInstance(status));
    const auto piece = [](std::string_view text) { return icu::StringPiece(text.data(), std::int32_t(text.size())); };
    return order ? order->compareUTF8(piece(name), piece(other), status) == UCOL_LESS : name < other;
}

} // namespace client
