/*
 * Sells gold and gems for money, trades one for the other and makes special offers to players low
 * on gold. A purchase takes two calls: the client asks for an order, which MakeOrder keeps under a
 * new number, and later brings a purchase token, which Credit finds in billing and leads back to
 * the order through its account. How much is credited comes from the tables here, worked out at
 * that moment by GetAmount. Offers, orders and credited tokens are Kept; who is here and who waits
 * for news are plain sets. An offer is told once its player has no place at a table.
 */
#include <algorithm>

#include "contracts/role_shop.pb.h"
#include "standin/billing.h"
#include "standin/lobby_service.h"

namespace cr::standin {
namespace {

using enum eMsgId;

// With first at 0 a pack gives now every time. Otherwise the first purchase gives plain * first:
// gold_2 brings 200,000 * 2 = 400,000 once and 220,000 after that.
struct Pack {
    int plain, now;
    int first = 0;  ///< times the plain amount, once
};
constexpr Pack kGold[] = {{100'000, 100'000, 2},     {200'000, 220'000, 2},     {500'000, 600'000, 2},
                          {1'000'000, 1'300'000, 0}, {2'000'000, 2'800'000, 0}, {5'000'000, 7'500'000, 0}};
constexpr int kGemPacks[] = {100, 220, 600, 1'300, 2'800, 7'500};
constexpr int kOffers[] = {200'000, 450'000, 1'200'000};  // of the gold pack of the same number
struct Change {
    int cost, gain;
};
constexpr Change kGemsToGold[] = {{10, 10'000}, {50, 55'000}, {100, 115'000}, {500, 600'000}};
constexpr Change kGoldToGems[] = {{20'000, 10}, {100'000, 60}, {200'000, 130}};
constexpr int kBetweenChanges = 8 * 60 * 60, kOfferLasts = 60 * 60, kBetweenOffers = 24 * 60 * 60;  // seconds
constexpr int kTempting = 10'000;  ///< with less gold, an offer comes

// Rows are numbered from 1, as in product names and client messages. Zero, negative and too high
// numbers give null, so callers can pass on what a client sent.
template <class T, size_t N>
const T* Find(const T (&rows)[N], int i) {
    return i >= 1 && i <= static_cast<int>(N) ? &rows[i - 1] : nullptr;
}

/// Who may buy what. The phone's store keeps its number beside the purchase.
struct Order {
    std::string role, product;
    // Number in kOffers; 0 finds no row there, which makes it an ordinary purchase.
    int offer = 0;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Order, role, product, offer)
};
struct Offer {
    int index = 0;
    // Stays after the offer has ended, as OnPlayed measures the pause until the next one from it.
    int64_t end = 0;  ///< of the last one
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Offer, index, end)
};

/// Gold and gems for money, and for each other. What clients say of a purchase counts for nothing: the phones' store
/// knows what was paid, and our own order for whom.
class Store : public LobbyService {
public:
    explicit Store(LobbyServer& lobby) : LobbyService(lobby) {
        On<gin::role::QuestBuy, gin::role::ResultBuyToken>(CMD_C2S_ROLE_QUEST_BUY, CMD_S2C_ROLE_RESULT_BUY_TOKEN,
                                                           [this](auto& role, auto& ask, auto& answer) {
                                                               answer.set_produceid(ask.produceid());
                                                               answer.set_token("");
                                                               // Asks just whether there is such a pack. The amount
                                                               // itself is worked out again in Credit, since an
                                                               // earlier purchase may have used up the first-time
                                                               // bonus by then.
                                                               if (!GetAmount({role, ask.produceid()}))
                                                                   return eNotAllowed;
                                                               answer.set_token(MakeOrder({role, ask.produceid()}));
                                                               return eDone;
                                                           });
        On<gin::role::GameRecharge, gin::role::ResultRecharge>(
            CMD_C2S_ROLE_RECHARGE_TOKEN, CMD_S2C_ROLE_RECHARGE_RESULT,
            [this](auto& role, auto& ask, auto& answer) { answer.set_result(Credit(role, ask.token(), answer)); });
        On<gin::role::BuySpecialOffer, gin::role::BuySpecialOfferRet>(
            CMD_C2S_ROLE_BUY_SPECIAL_OFFER, CMD_S2C_ROLE_BUY_SPECIAL_OFFER,
            [this](auto& role, auto& ask, auto& answer) {
                const Offer offer = mOffers.Get(role);
                answer.set_index(ask.index());
                answer.set_token("");
                // Time is checked here and not in Credit: whoever ordered before the end gets the
                // offer's amount even if the payment arrives later.
                if (offer.index != ask.index() || offer.end <= Now()) return eNotAllowed;
                answer.set_token(MakeOrder({role, "gold_" + std::to_string(offer.index), offer.index}));
                return eDone;
            });
        On<gin::role::Exchange, gin::role::ExchangeRet>(
            CMD_C2S_ROLE_GEM_TO_GOLD, CMD_S2C_ROLE_GEM_TO_GOLD, [this](auto& role, auto& ask, auto& answer) {
                // Pay takes the change in gold first, then that in gems: index 2 asks for +55,000
                // and -50. An unknown index or a failed payment is answered with 0 gold.
                const Change* change = Find(kGemsToGold, ask.index());
                const bool done = change && mLobby.GetPlayers().Pay(role, change->gain, -change->cost);
                answer.set_gold(done ? change->gain : 0);
            });
        On<gin::role::GoldChangeGemReq, gin::role::GoldChangeGemRes>(
            CMD_C2S_GOLD_CHANGE_GEM, CMD_S2C_GOLD_CHANGE_GEM,
            [this](auto& role, auto& ask, auto& answer) { GoldToGems(role, ask.changetype(), answer); });
        constexpr const char* kFailing = "the phones' store fails: Connect, GetGoods, Buy, CheckConsume or Consume";
        mLobby.GetCommands().Add("billing CALL ANSWER [TIMES]", kFailing, [this](auto& words) {
            std::string call, answer;
            int times = 1;
            if (!(words >> call >> answer)) return Commands::kNotUnderstood;
            // If TIMES is left out the stream is at its end, the read leaves times alone and 1
            // stands.
            words >> times;
            mLobby.GetBilling().Fail(call, answer, times);
            return Commands::kDone;
        });
        constexpr const char* kOffer = "a special offer for everyone who is here";
        mLobby.GetCommands().Add("offer INDEX [SECONDS]", kOffer, [this](auto& words) {
            int index = 0, seconds = kOfferLasts;
            if (!(words >> index) || !Find(kOffers, index)) return Commands::kNotUnderstood;
            words >> seconds;
            for (const std::string& role : mHere) Open(role, index, seconds);
            return Commands::kDone;
        });
    }

    void Welcome(const std::string& role) override {
        mHere.insert(role);
        if (mOffers.Get(role).end > Now()) TellInLobby(role);
    }
    void Farewell(const std::string& role) override { mHere.erase(role); }

    /// Who has just lost much is helped to go on: clients hear of it when they are back from the table.
    void OnPlayed(const std::string& role, const LobbyServer::Played&) override {
        const auto player = mLobby.GetPlayers().Find(role);
        // Who never had an offer has end 0 and passes. An offer that ended at second 1,000 blocks
        // the next until 1,000 + 86,400 = 87,400.
        if (!player || player->gold() >= kTempting || mOffers.Get(role).end + kBetweenOffers > Now()) return;
        // The role must start with a decimal number that fits an int, or stoi throws. The same
        // player gets the same offer each time here: role 7 gives 1 + 7 % 3 = 2.
        mOffers.Set(role, {1 + std::stoi(role) % static_cast<int>(std::size(kOffers)), Now() + kOfferLasts});
        TellInLobby(role);
    }

private:
    // Sent to clients as numbers: 0, 1 and 3.
    enum eResult { eCredited, eKnown, eRefused = 3 };

    int64_t Now() const { return mLobby.GetHost().GetDate(); }

    std::string MakeOrder(const Order& order) {
        const std::string number = "T" + MakeSecret();
        mOrders.Set(number, order);
        return number;
    }

    /// Of gold or gems; 0: there is no such pack.
    int GetAmount(const Order& order) const {
        // Looks at the last digit alone, so the whole name is compared afterwards: diamond_12
        // gives 2, is not diamond_2, and ends as 0.
        const int number = GetNumber(order.product);
        if (order.product == "diamond_" + std::to_string(number)) {
            const int* gems = Find(kGemPacks, number);
            return gems ? *gems : 0;
        }
        const Pack* pack = Find(kGold, number);
        if (!pack || order.product != "gold_" + std::to_string(number)) return 0;
        if (const int* offer = Find(kOffers, order.offer)) return *offer;
        const auto player = mLobby.GetPlayers().Find(order.role);
        // Bit n of goldrecharged says that gold_n was bought before; Credit sets it. For gold_2
        // that is bit 2, value 4.
        const bool isFirst = player && !(player->annexs().goldrecharged() >> number & 1);
        return isFirst && pack->first ? pack->plain * pack->first : pack->now;
    }
    static int GetNumber(const std::string& product) {
        return product.empty() || product.back() < '0' || product.back() > '9' ? 0 : product.back() - '0';
    }

    /// Once, whoever brings it and however often; always to whom it was sold.
    eResult Credit(const std::string& role, const std::string& token, gin::role::ResultRecharge& answer) {
        if (const std::string known = mCredited.Get(token); !known.empty()) {
            answer.set_orderid(known);
            return eKnown;
        }
        const auto paid = mLobby.GetBilling().Find(token);
        if (!paid) return eRefused;
        Order order = mOrders.Get(paid->account);
        if (order.role.empty()) return eRefused;
        // Just this copy changes, and its offer becomes 0. The kept order still stands for a
        // payment of the right product.
        if (order.product != paid->product) order = {order.role, paid->product};  // what was paid is what counts
        // Has to come before the bit is set below, or the first purchase would already count as a
        // later one.
        const int amount = GetAmount(order);
        const bool isGold = order.product.starts_with("gold_");
        const bool done = amount && mLobby.GetPlayers().Together([&] {
            mCredited.Set(token, paid->order);
            if (isGold && !order.offer) {
                auto player = *mLobby.GetPlayers().Find(order.role);
                auto& annex = *player.mutable_annexs();
                annex.set_goldrecharged(annex.goldrecharged() | 1 << GetNumber(order.product));
                mLobby.GetPlayers().Save(player);
            }
            return mLobby.GetPlayers().Pay(order.role, isGold ? amount : 0, isGold ? 0 : amount);
        });
        if (!done) return eRefused;
        // Index 0 ending now closes the offer, and the pause before the next starts at this
        // purchase.
        if (order.offer) Open(order.role, 0, 0);
        mLobby.TellPlayer(order.role);
        answer.set_orderid(paid->order);
        // Someone else brought the token: the buyer has been credited, and the bringer learns no
        // product or amount.
        if (order.role != role) return eKnown;
        answer.set_product_id(order.product);
        answer.set_product_type(isGold ? "gold" : "diamond");
        answer.set_amount(amount);
        return eCredited;
    }

    void GoldToGems(const std::string& role, int index, gin::role::GoldChangeGemRes& answer) {
        const Change* change = Find(kGoldToGems, index);
        auto player = *mLobby.GetPlayers().Find(role);
        const int64_t end = player.annexs().spincoolendtime();
        // The answer starts out as a refusal with the present end time; both are replaced at the
        // end if the change succeeds. The checks come before Pay, so a refusal for index or time
        // moves no money.
        answer.set_coolendtime(end);
        answer.set_ret(1);
        if (!change || end > Now() || !mLobby.GetPlayers().Pay(role, -change->cost, change->gain)) return;
        player.mutable_annexs()->set_spincoolendtime(Now() + kBetweenChanges);
        mLobby.GetPlayers().Save(player);
        mLobby.TellPlayer(role);
        answer.set_ret(0);
        answer.set_coolendtime(Now() + kBetweenChanges);
    }

    // --- Special offers

    void Open(const std::string& role, int index, int seconds) {
        mOffers.Set(role, {index, Now() + seconds});
        TellInLobby(role);
    }
    void Tell(const std::string& role) {
        const Offer offer = mOffers.Get(role);
        gin::role::NotifySpecialOffer news;
        news.set_index(offer.index);
        news.set_opened(offer.end > Now());
        // Seconds left, not a date, and 0 once it is over.
        news.set_endtime(std::max<int64_t>(offer.end - Now(), 0));
        mLobby.Send(role, CMD_S2C_ROLE_SPECIAL_OFFER, news);
    }
    /// Clients at a table don't listen to it.
    void TellInLobby(const std::string& role) {
        // One chain of timers per player is enough: Tell reads the offer when it finally runs, so
        // news that comes meanwhile is included.
        if (mWaiting.insert(role).second) TellOnceFree(role);
    }
    void TellOnceFree(const std::string& role) {
        if (mLobby.GetTables().FindPlace(role)) {
            // Looks again every 3 seconds until the table is left. The role is captured by copy,
            // as the caller's string may be gone by then.
            mLobby.GetHost().After(3, [this, role] { TellOnceFree(role); });
            return;
        }
        mWaiting.erase(role);
        Tell(role);
    }

    std::set<std::string> mHere, mWaiting;  ///< the latter for the end of their table
    Kept<Offer> mOffers{mLobby, "offer"};
    // These two are kept by the purchase: its numbers begin with a letter, players' do not.
    Kept<Order> mOrders{mLobby, "order"};
    Kept<std::string> mCredited{mLobby, "credited"};
};

const AddLobbyService<Store> kStore;

}  // namespace
}  // namespace cr::standin
