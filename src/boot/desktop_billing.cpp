/*
 * Plays the part of a phone's store on a desktop, behind the plugin interface. Init sets the
 * separator, the receiver and the name of the buy answer, so it must come before calls that need
 * an answer. Requests go through a Clerk as a POST to the development server, and the reply
 * returns to the receiver as messages, one for each line. Buy first fetches the price, shows it in
 * a sheet and sends the purchase only when the buyer agrees. Waiting callbacks share ownership of
 * the plugin, so it outlives its requests.
 */
#include "boot/desktop_billing.h"

#include <nlohmann/json.hpp>
#include <sstream>

#include "boot/phone_services.h"
#include "boot/platform_bridges.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/pop_page.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/engine.h"
#include "engine/http.h"
#include "engine/platform.h"
#include "net/net_settings.h"

namespace cr {
namespace {

// Sent in place of a server's reply when a purchase or request ends early. They share its form, in
// which a leading 0 means success.
constexpr const char *kCancelled = "1", *kOutOfReach = "2", *kNotForSale = "4";

struct SheetNodes {
    Text *product, *price;
    Node *buy, *cancel;
};
const ViewNodes<SheetNodes> kSheet("purchase_sheet", {{"ViewNode_tr/product_txt", &SheetNodes::product},
                                                      {"ViewNode_tr/price_txt", &SheetNodes::price},
                                                      {"ViewNode_tr/buy_tr", &SheetNodes::buy},
                                                      {"ViewNode_tr/cancel_tr", &SheetNodes::cancel}});

/// Lies above all that the game shows, and answers once.
class purchase_sheet : public PopPage {
public:
    ViewType GetViewType() const override { return ViewType::Notice; }

    void Ask(const std::string& product, const std::string& price, Delegate<void(bool)> then) {
        // gold_500 becomes PAY_GOLD with 500, and any other beginning takes PAY_GEMS. Without an
        // underscore find gives npos, npos + 1 wraps to 0, and the whole name is shown.
        const bool isGold = product.starts_with("gold_");
        const SheetNodes n = kSheet.Find(GetNode());
        n.product->SetText(
            Localization::Format(isGold ? "PAY_GOLD" : "PAY_GEMS", product.substr(product.find('_') + 1)));
        n.price->SetText(price);
        mThen = std::move(then);
        ButtonWarp::Get(n.buy, kClick)->SetClickFunc([this] { Choose(true); });
        ButtonWarp::Get(n.cancel, kClick)->SetClickFunc([this] { Close(); });
    }
    // Closing the page by whatever way counts as a refusal, so the one who asked still gets an
    // answer.
    void Close() override { Choose(false); }
    void OnDestroy() override { std::exchange(mThen, {})(false); }  // taken away with all views

private:
    void Choose(bool buys) {
        // Qualified, since a plain Close would come back to Choose without end. The exchange below
        // empties mThen before calling it, so a later OnDestroy cannot repeat the answer.
        PopPage::Close();
        std::exchange(mThen, {})(buys);
    }
    Delegate<void(bool)> mThen;
};

/// Waits for the store on a scene object that ends with the program.
class Clerk : public Component {
public:
    using Then = std::function<void(std::string answer)>;
    // The texts are taken by value because they must live in the coroutine until the reply comes,
    // long after the caller's own have gone.
    Routine Ask(std::string call, std::string goods, std::string account, Then then) {
        if (!PhoneServices::sAreHere) {  // no play money in a build for players
            then(kOutOfReach);
            co_return;
        }
        HttpCall http;
        http.url = Schemed("http://" + NetSettings::Get().mDevServer + "/billing/" + call);
        http.method = "POST";
        http.timeout = 10;
        // With replace, a text that is not valid UTF-8 gets substitute characters, where dump
        // would otherwise throw.
        http.body =
            nlohmann::json{{"phone", Platform::Get().device->GetId()}, {"goods", goods}, {"account", account}}.dump(
                -1, ' ', false, nlohmann::json::error_handler_t::replace);
        const auto request = Engine::Get().GetHttp().Send(std::move(http));
        Delegate<bool()> isDone = [request] { return request->IsDone(); };
        co_await Until(isDone);
        // A failed request is turned into a code, so callers handle it on the same path as a
        // reply.
        then(request->IsOk() ? request->GetBody() : kOutOfReach);
    }
};

// Must be owned by a shared_ptr, as MakeDesktopBilling arranges, or shared_from_this throws.
struct DesktopBilling : IPlugin, std::enable_shared_from_this<DesktopBilling> {
    PluginValue Call(const std::string& method, const std::vector<PluginValue>& args) override {
        // A missing argument, or one that is not a string, reads as empty text.
        auto text = [&](size_t i) {
            auto* t = i < args.size() ? std::get_if<std::string>(&args[i]) : nullptr;
            return t ? *t : std::string();
        };
        if (method == "Init") {
            mSplit = text(0);
            mReceiver = text(1);
            mBuyAnswer = text(2);
        } else if (method == "Connect") {
            Ask(method, "", "", text(0));
        } else if (method == "GetGoods" || method == "Consume") {
            Ask(method, text(0), "", text(1));
        } else if (method == "CheckConsume") {
            Ask(method, "", "", text(0));
        } else if (method == "Buy") {
            AskBuyer(text(0), text(1));
        }
        // Results do not come back here but as messages, under the answer name given with the call
        // or, for Buy, with Init.
        return {};
    }

private:
    void Send(const std::string& call, const std::string& goods, const std::string& account, Clerk::Then then) {
        // Made at the first request and kept across scenes, so that a change of scene does not cut
        // off a waiting reply.
        if (!mClerk) {
            Node* n = Node::Create("billing");
            n->KeepAcrossScenes();
            mClerk = n->Add<Clerk>();
        }
        mClerk->StartRoutine(mClerk->Ask(call, goods, account, std::move(then)));
    }
    /// Each line of the store's is an answer of its own.
    void Ask(const std::string& call, const std::string& goods, const std::string& account, const std::string& answer) {
        Send(call, goods, account, [self = shared_from_this(), answer](const std::string& all) {
            std::istringstream lines(all);
            // Two lines make two messages under the same answer name; an empty body makes none.
            for (std::string line; std::getline(lines, line);)
                Android2UnityMessage::Receive(self->mReceiver, answer, line);
        });
    }
    void AskBuyer(const std::string& account, const std::string& product) {
        if (!PhoneServices::Need()) return Answer(kCancelled);
        Send("GetGoods", product + mSplit, "", [self = shared_from_this(), account, product](const std::string& all) {
            // With # as separator, 0#4.99#x gives begin 1 and price 2, and the price runs to the
            // next separator: 4.99. If no second one follows, it runs to the end of the reply.
            const size_t begin = all.find(self->mSplit), price = begin + self->mSplit.size();
            // A leading 0 without a separator means that the server answered but listed no such
            // product; anything else counts as out of reach.
            if (!all.starts_with("0") || begin == all.npos)
                return self->Answer(all.starts_with("0") ? kNotForSale : kOutOfReach);
            UIManager::RegistView<purchase_sheet>();
            auto* sheet = dynamic_cast<purchase_sheet*>(UIManager::Instance()->OpenView("purchase_sheet"));
            if (!sheet) return self->Answer(kOutOfReach);
            sheet->Ask(product, all.substr(price, all.find(self->mSplit, price) - price), [=](bool buys) {
                if (!buys) return self->Answer(kCancelled);
                self->Ask("Buy", product, account, self->mBuyAnswer);
            });
        });
    }
    void Answer(const std::string& text) const { Android2UnityMessage::Receive(mReceiver, mBuyAnswer, text); }

    std::string mSplit, mReceiver, mBuyAnswer;
    Ref<Clerk> mClerk;
};

}  // namespace

PluginPtr MakeDesktopBilling() {
    return std::make_shared<DesktopBilling>();
}

}  // namespace cr
