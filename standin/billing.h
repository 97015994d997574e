#pragma once
#include <map>
#include <optional>
#include <string>

#include "standin/kit.h"

namespace cr::standin {

/// The phones' store: it takes the money, and keeps each purchase until it is consumed. Phones reach it by HTTP, with
/// the names of their plug-in's calls: /billing/Buy. It answers with the text that the plug-in passes on.
class Billing {
public:
    struct Purchase {
        std::string token, order, product;
        std::string account;  ///< what the buyer's game gave along
        std::string phone;
    };
    Billing(Server& server, std::string file);  ///< no file: forgotten at the end

    /// Paid and not consumed. This is how a game's server learns whether a claim is true.
    std::optional<Purchase> Find(const std::string& token) const;
    std::vector<Purchase> GetAll() const;
    int GetSold(const std::string& product) const;  ///< since the start
    /// So many calls fail with this answer; a purchase that fails costs nothing.
    void Fail(const std::string& call, const std::string& answer, int times) { mFaults[call] = {answer, times}; }

private:
    HttpReply Answer(const HttpAsk& ask);
    std::string Buy(const std::string& phone, const std::string& account, const std::string& product);
    bool Write() const;

    struct Failing {
        std::string answer;
        int times = 0;
    };
    std::string mFile;
    std::map<std::string, Purchase> mPurchases;  ///< by token
    std::map<std::string, int> mSold;
    std::map<std::string, Failing> mFaults;
};

}  // namespace cr::standin
