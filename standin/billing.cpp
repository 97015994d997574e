/*
 * Plays a phone's store over HTTP: it names prices, sells, lists what is still open and forgets a
 * purchase once it is consumed. Answer picks the call from the end of the path and the arguments
 * from a JSON body; Buy and Consume change the purchases, which are kept by token and written to
 * the file as a whole. Most answers start with a one-character code, followed by fields with a
 * separator between them. Planned failures are served ahead of the real calls.
 */
#include "standin/billing.h"

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

#include "standin/players.h"

namespace cr::standin {

// The JSON keys are the member names, so renaming a member makes files written earlier unreadable.
// Reading needs all five.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(Billing::Purchase, token, order, product, account, phone)

namespace {

constexpr const char *kPath = "/billing/", *kSplit = "X-X";
constexpr const char *kDone = "0", *kNoSuchProduct = "4", *kNotUnderstood = "5", *kFailed = "6", *kOwned = "7",
                     *kNotOwned = "8";

/// In play money. None: not for sale.
std::string GetPrice(const std::string& product) {
    // Products count from 1: "gold_3" is index 2 and costs "P$ 4.49", while "gold_7" has no price
    // and isn't sold.
    static constexpr const char* kPrices[] = {"0.89", "1.79", "4.49", "8.99", "17.99", "44.99"};
    for (const std::string kind : {"gold_", "diamond_"})
        for (size_t i = 0; i < std::size(kPrices); ++i)
            if (product == kind + std::to_string(i + 1)) return std::string("P$ ") + kPrices[i];
    return {};
}

// Each name must be closed by the separator; a last one without it is ignored. Names not for sale
// are left out: "gold_1X-Xhat_1X-X" gives "0gold_1X-XP$ 0.89X-X".
std::string GetPrices(std::string_view goods) {
    std::string all = kDone;
    const std::string_view split = kSplit;
    for (size_t end; (end = goods.find(split)) != goods.npos; goods.remove_prefix(end + split.size()))
        if (const std::string product(goods.substr(0, end)), price = GetPrice(product); !price.empty())
            all += product + kSplit + price + kSplit;
    return all;
}

/// As phones get a purchase: what its game's server may want to read, and the token.
std::string Tell(const Billing::Purchase& p) {
    const nlohmann::json words = {
        {"orderId", p.order}, {"productId", p.product}, {"obfuscatedAccountId", p.account}, {"purchaseState", 0}};
    return kDone + words.dump() + kSplit + p.token;
}

}  // namespace

Billing::Billing(Server& server, std::string file) : mFile(std::move(file)) {
    // The handler keeps this, so the object has to stay where it is for as long as the server may
    // call it.
    server.OnHttp(kPath, [this](const HttpAsk& ask) { return Answer(ask); });
    if (mFile.empty() || !std::filesystem::exists(mFile)) return;
    std::ifstream in(mFile);
    // Parsing without exceptions turns broken text into a value that is no array, and the store
    // then starts empty.
    const auto kept = nlohmann::json::parse(in, nullptr, false);
    if (kept.is_array())
        for (auto& p : kept) mPurchases[p.at("token")] = p.get<Purchase>();
}

std::optional<Billing::Purchase> Billing::Find(const std::string& token) const {
    const auto p = mPurchases.find(token);
    return p == mPurchases.end() ? std::nullopt : std::optional(p->second);
}

std::vector<Billing::Purchase> Billing::GetAll() const {
    std::vector<Purchase> all;
    for (auto& [token, p] : mPurchases) all.push_back(p);
    return all;
}

int Billing::GetSold(const std::string& product) const {
    const auto sold = mSold.find(product);
    return sold == mSold.end() ? 0 : sold->second;
}

/// Whole before the money counts as taken.
bool Billing::Write() const {
    if (mFile.empty()) return true;
    const std::string next = mFile + ".new";
    // Flushed before good() is asked, since a full disk might otherwise show only when the stream
    // closes. The old file stays as it was until the rename.
    const bool isWhole = (std::ofstream(next) << nlohmann::json(GetAll()).dump() << std::flush).good();
    return isWhole && std::rename(next.c_str(), mFile.c_str()) == 0;
}

HttpReply Billing::Answer(const HttpAsk& ask) {
    const std::string call = ask.path.substr(std::string_view(kPath).size());
    const auto words = nlohmann::json::parse(ask.body, nullptr, false);
    // A body that is no object, a missing name and a value that is no string all read as empty
    // text.
    auto get = [&](const char* name) {
        const auto word = words.is_object() ? words.find(name) : words.end();
        return word != words.end() && word->is_string() ? word->get<std::string>() : std::string();
    };
    const std::string phone = get("phone");
    if (ask.method != "POST" || phone.empty()) return {400, "", {}};
    // Stands before the calls, so a planned failure changes no purchase. After Fail("Buy", "6", 2)
    // two purchases are answered with "6" and the third goes through. Asks refused with 400 above
    // don't use one up.
    if (auto fault = mFaults.find(call); fault != mFaults.end() && fault->second.times-- > 0)
        return {200, fault->second.answer, {}};
    if (call == "Connect") return {200, kDone, {}};
    if (call == "GetGoods") return {200, GetPrices(get("goods")), {}};
    if (call == "Buy") return {200, Buy(phone, get("account"), get("goods")), {}};
    // A phone with nothing open gets an empty body, without a code.
    if (call == "CheckConsume") {  // a line for each
        std::string all;
        for (auto& [token, p] : mPurchases)
            if (p.phone == phone) all += Tell(p) + "\n";
        return {200, all, {}};
    }
    if (call == "Consume") {
        // For this call "goods" carries the order, not the product. The phone has to match too, so
        // nobody consumes another phone's purchase.
        const std::string order = get("goods");
        const size_t gone =
            std::erase_if(mPurchases, [&](auto& p) { return p.second.order == order && p.second.phone == phone; });
        if (gone) Write();
        return {200, gone ? kDone : kNotOwned, {}};
    }
    return {200, kNotUnderstood, {}};
}

std::string Billing::Buy(const std::string& phone, const std::string& account, const std::string& product) {
    if (GetPrice(product).empty()) return kNoSuchProduct;
    // A phone can hold each product once; it has to consume it before buying it again.
    for (auto& [token, p] : mPurchases)
        if (p.phone == phone && p.product == product) return kOwned;
    const Purchase p{"P" + MakeSecret(), "PLAY-" + MakeSecret().substr(0, 16), product, account, phone};
    mPurchases[p.token] = p;
    // The purchase is entered first because Write saves the whole map. If that fails it is taken
    // out again, and neither the sale nor the token gets out.
    if (!Write()) {
        mPurchases.erase(p.token);
        return kFailed;
    }
    ++mSold[product];
    return Tell(p);
}

}  // namespace cr::standin
