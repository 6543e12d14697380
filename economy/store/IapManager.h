#pragma once

#include "platform/core/Task.h"
#include "platform/devices/ProductStore.h"

namespace client {

/// What the device's store sells of our products, and at what price. Also sees to it that whatever was bought arrives:
/// at each start and each return it gives what an earlier purchase still owes.
class IapManager : public platform::Object {
public:
    /// Once the player is known.
    void Init();
    /// Every frame: reminds the home scene of what has arrived late.
    void Update();
    /// Shows what has arrived late; false when nothing has.
    platform::Task<bool> CelebrateLatePurchases();
    void OnResume();

    /// Whether the store has yet to say if a product is paid: he does not buy it twice meanwhile.
    bool IsOnItsWay(const std::string& storeId) const;
    /// What the store may still answer long after the player has gone on.
    platform::Task<void> ExpectLateAnswer(std::string storeId,
                                          platform::Task<platform::DeviceAnswer<platform::StorePurchase>> answer);

    /// Whether the store has told its prices: before that nothing can be bought.
    bool IsLoaded() const { return isLoaded; }
    /// None for what the store does not sell.
    const platform::StoreProduct* Find(int productEtid) const;
    int EtidOf(const std::string& storeId) const;
    /// "$4.99"; a general text until the price is known.
    std::string PriceText(int productEtid) const;

private:
    platform::Task<void> Load();
    platform::Task<void> GiveWhatIsOwed();

    std::map<int, platform::StoreProduct> products;
    std::map<std::string, int> etids; // also of what is no longer sold: somebody may have paid for it
    std::set<std::string> unanswered; // by their names in the store
    std::vector<game::Grant> arrivedLate;
    bool isLoaded = false, isGiving = false, isOwing = false; // something may wait at the store
};

} // namespace client
