#pragma once
#include "game/core/adverts.h"

#include <functional>
#include <string>
#include <variant>
#include <vector>

namespace game {

using SdkValue = std::variant<std::monostate, bool, int, float, std::string>;
template <class T>
T Read(const SdkValue& value) // false, 0 or "" if the value has another type
{
    const T* typed = std::get_if<T>(&value);
    return typed ? *typed : T();
}

// Connection to the platform outside the game. Uses the method names, flags and codes of the phone's SDK.
class SdkChannel {
public:
    virtual ~SdkChannel() = default;
    // Returns an empty value if the channel does not have this method.
    virtual SdkValue Call(const std::string& method, const std::vector<SdkValue>& arguments) = 0;
    std::function<void(int flag, int code, const std::string& message)> Listener; // called on the game thread
};

using SdkCallback = std::function<void(Outcome, const std::string& message)>;

namespace SdkFlag { // values of `flag` in SdkChannel::Listener: the subject of a message
inline constexpr int Interstitial = 1002, Video = 1003, SensitiveWords = 1005, Banner = 1006, Native = 1007;
inline constexpr int Payment = 2001, MissedOrder = 2002, Products = 2003;
inline constexpr int ThirdLogin = 3001;
inline constexpr int ArchiveSent = 4001, ArchiveFetched = 4002; // added by this game; the phone's SDK has no archive
}

namespace SdkCode { // codes for payments, products, sensitive words, banners and archives
enum : int { Cancelled = -2, Success = 1, MissedGift };
}
namespace AdCode { // codes for videos, interstitials and native adverts
enum : int { NotLoaded = -1, Closed, Rewarded, Clicked, Loaded, Shown, NotShown };
}

struct TalvoraOrderInfo {
    std::string goodsId, orderId, item, payExtand; // item: the store's name of the goods
    template <class A>
    void Fields(A& a)
    {
        a("goodsId", goodsId)("orderId", orderId)("item", item)("payExtand", payExtand);
    }
};

struct ProductsAnswer { // a JSON message from the store; its value `list` is a text that contains JSON again
    std::string list;
    template <class A>
    void Fields(A& a)
    {
        a("list", list);
    }
};

struct TalvoraPaymentInfo { // a product of the store
    std::string goodsId, item, price, name, desc, currency, priceDesc, payExtand;
    template <class A>
    void Fields(A& a)
    {
        a("goodsId", goodsId)("item", item)("price", price)("name", name)("desc", desc)("currency", currency);
        a("priceDesc", priceDesc)("payExtand", payExtand);
    }
};

}
