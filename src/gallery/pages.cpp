#include "gallery/pages.h"

#include "core/button_warp.h"
#include "core/custom_layout.h"
#include "core/game_common_btn.h"
#include "core/localization.h"
#include "core/message_box.h"
#include "core/msg_hide_view.h"
#include "core/number_show.h"
#include "core/number_show_ani.h"
#include "core/picture_effects.h"
#include "core/room_hooks.h"
#include "core/system_setting.h"
#include "core/tips_message.h"
#include "core/transform_helper.h"
#include "core/ui_manager.h"
#include "core/ui_render_util.h"
#include "engine/assets.h"
#include "engine/effect.h"
#include "engine/engine.h"
#include "engine/renderer.h"
#include "engine/template.h"
#include "engine/widgets.h"
#include "gallery/gallery.h"

namespace cr {
namespace {

const ViewPaths kPaths[] = {
    {"prefab/gallery/buttons",
     {"middle_tr/states_tr/buy_btn", "middle_tr/states_tr/lock_btn/lock_txt", "middle_tr/wait_tr/change_btn/change_txt",
      "middle_tr/switch_tr/sound_tr/switchSound_tr", "middle_tr/switch_tr/vibration_tr/switchVib_tr"}},
    {"prefab/gallery/controls",
     {"middle_tr/values_tr/bet_txt", "middle_tr/values_tr/bet_tr", "middle_tr/values_tr/level_tr",
      "middle_tr/values_tr/level_txt", "middle_tr/lists_tr/tabs_tr", "middle_tr/lists_tr/tab_txt"}},
    {"prefab/gallery/lists",
     {"middle_tr/players_tr/list_tr", "middle_tr/players_tr/row_tr/head_img", "middle_tr/players_tr/row_tr/name_txt",
      "middle_tr/players_tr/row_tr/gold_txt", "middle_tr/players_tr/row_tr/place_txt",
      "middle_tr/rules_tr/view_tr/content_tr"}},
    {"prefab/gallery/texts",
     {"middle_tr/styles_tr/lines_tr/follow_tr/follow_txt", "middle_tr/fit_tr/short_txt", "middle_tr/hint_tr/hint_txt"}},
    {"prefab/gallery/pictures",
     {"middle_tr/states_tr/seats_tr/seat2", "middle_tr/states_tr/seats_tr/seat3",
      "middle_tr/filled_tr/timer_tr/ring_img", "middle_tr/filled_tr/timer_tr/left_txt", "middle_tr/filled_tr/bar_tr",
      "middle_tr/cards_tr/hand_tr/card1"}},
    {"prefab/gallery/effects",
     {"middle_tr/amount_tr/purse_tr/gold_txt", "middle_tr/amount_tr/win_btn", "middle_tr/amount_tr/lose_btn",
      "middle_tr/light_tr/coin_tr/rays_img", "middle_tr/party_tr/burst_tr", "middle_tr/party_tr/ribbon_tr",
      "middle_tr/party_tr/party_btn", "middle_tr/dark_tr/tools_tr/pick_btn", "middle_tr/dark_tr/dark_btn",
      "middle_tr/dark_tr/blur_btn"}},
    {"prefab/gallery/blurred", {"ground_img", "panel_tr/close_btn"}},
    {"prefab/gallery/dialogs",
     {"middle_tr/toast_tr/toast_btn", "middle_tr/box_tr/box_btn", "middle_tr/busy_tr/busy_btn",
      "middle_tr/back_tr/back_btn"}},
    {"prefab/gallery/scripts", {"middle_tr/view_tr/script_btn"}},
};

/// The sheet's template; what the code below looks for stands on its middle.
Node* Make(const char* name, Node* page) {
    Node* sheet = Engine::Get().GetAssets().Make(std::string("prefab/gallery/") + name, page);
    return sheet ? sheet->Find("middle_tr") : nullptr;
}

void Click(Node* on, const char* path, Action then) {
    ButtonWarp::Get(on->Find(path), kClick)->SetClickFunc(std::move(then));
}

void Buttons(Node* page) {
    Node* n = Make("buttons", page);
    if (!n) return;
    auto* buy = ButtonWarp::Get(n->Find("states_tr/buy_btn"), kClick);
    buy->mDisableStr("SHARED_33");
    buy->SetBtnState(ButtonWarp::eDisable);
    buy->SetClickFunc([] { TipsMessage::Open("50,000 chips are yours"); });
    Click(n, "states_tr/lock_btn", [buy, label = n->Find<Text>("states_tr/lock_btn/lock_txt")] {
        const bool locked = buy->mState() == ButtonWarp::eDisable;
        buy->SetBtnState(locked ? ButtonWarp::eNormal : ButtonWarp::eDisable);
        label->SetText(locked ? "Lock" : "Unlock");
    });

    auto last = std::make_shared<double>(-10);
    auto get = [last] { return *last; };
    Click(n, "wait_tr/change_btn",
          GameCommonBtn::SwitchBtnClick(n->Find<Text>("wait_tr/change_btn/change_txt"), {}, get,
                                        [last](double t) { *last = t; }));

    auto* settings = SystemSetting::Instance();
    n->Find("switch_tr/sound_tr/switchSound_tr")
        ->GetOrAdd<SwitchBtn>()
        ->Init([=] { return settings->Sound(); }, [=](bool on) { settings->SetSound(on); }, 17, -1);
    n->Find("switch_tr/vibration_tr/switchVib_tr")
        ->GetOrAdd<SwitchBtn>()
        ->Init([=] { return settings->Vibration(); }, [=](bool on) { settings->SetVibration(on); }, 18, kClick);
}

void Controls(Node* page) {
    Node* n = Make("controls", page);
    if (!n) return;
    auto* bet = n->Find<Slider>("values_tr/bet_tr");
    auto show = [label = n->Find<Text>("values_tr/bet_txt"), level = n->Find<Slider>("values_tr/level_tr"),
                 note = n->Find<Text>("values_tr/level_txt")](float value) {
        label->SetText(NumberShow::GetShowNumber(static_cast<int64_t>(value), false, false));
        const float part = value / 5000;
        level->SetValue(part);
        note->SetText(fmt::format("{:.0f} % of the limit", part * 100));
    };
    bet->onChange.Set(show);
    bet->SetValue(1800, false);
    show(1800);
    auto* note = n->Find<Text>("lists_tr/tab_txt");
    const char* notes[] = {"Best players since midnight", "Best players since Monday", "Best players ever"};
    for (int i = 0; i < 3; ++i)
        if (auto* tab = n->Find("lists_tr/tabs_tr")->GetChild(i)->Get<Toggle>())
            tab->onChange.Set([=, words = notes[i]](bool on) {
                if (on) note->SetText(words);
            });
    note->SetText(notes[0]);
}

void Lists(Node* page) {
    Node* n = Make("lists", page);
    if (!n) return;
    auto* list = n->Find<RecyclingList>("players_tr/list_tr");
    list->Setup(n->Find("players_tr/row_tr"), [](Node* row, int i) {
        static constexpr const char* kNames[] = {
            "Asha", "Vikram the Patient", "Meera", "Old Banyan", "Zoya", "Kabir", "Lakshmi", "Omar",
            "Tara", "Fifty-Two"};
        row->Find<Text>("place_txt")->SetText(NumberShow::GetShowNumber(i + 1, false, false));
        row->Find<Text>("name_txt")->SetText(kNames[i * 7 % 10]);
        row->Find<Text>("gold_txt")->SetText(NumberShow::GetShowNumber(98'765'432 / (i + 1), true, true));
        row->Find<Image>("head_img")->SetSprite(fmt::format("ui_atlas/headImage/photoimg_{}", i * 5 % 12 + 1));
    });
    list->SetCount(10'000);
    Node* rules = n->Find("rules_tr/view_tr/content_tr");
    Engine::Get().GetLayout().Settle(rules);
    AutoLayoutScroller::Get(rules)->Work(rules);
}

void Texts(Node* page) {
    Node* n = Make("texts", page);
    if (!n) return;
    TextHelper::SetDetailToSimplify(n->Find<Text>("fit_tr/short_txt"), "Maharani Gayatri of the Seven Rivers", -1, "…");

    // A ground that follows its text.
    auto* words = n->Find<Text>("styles_tr/lines_tr/follow_tr/follow_txt");
    auto* size = words->GetNode()->GetOrAdd<CustomSizeFilter>();
    size->mHorClamp = {30, 260};
    size->horizontalFit(CustomSizeFilter::PreferredSize);
    words->GetNode()->GetParent()->GetOrAdd<TextBackLayout>()->mPading = {24, 24, 0, 0};
    auto next = [words, i = 0]() mutable {
        static constexpr const char* kWords[] = {"Hello!", "Well played, everyone", "One more?"};
        words->SetText(kWords[i++ % 3]);
    };
    next();
    After(1.5f, {}).SetLoops(-1).SetOwner(n).OnStep(next);

    auto quad = [](const char* name) {
        return fmt::format("<quad name={} size_x=28 size_y=28 x=0.5 y=0.5 size=28 width=1 />", name);
    };
    n->Find<Text>("hint_tr/hint_txt")
        ->SetText("Each round costs one " + quad("chip") + " and the winner takes the " + quad("gold") +
                  " in the middle.");
}

void Pictures(Node* page) {
    Node* n = Make("pictures", page);
    if (!n) return;
    UIRenderUtil::GrayAll(n->Find("states_tr/seats_tr/seat2/head_img"), true);
    UIRenderUtil::ChangeAll(n->Find("states_tr/seats_tr/seat3/head_img"), UIRenderUtil::eMulColor, true);
    auto* ring = n->Find<Image>("filled_tr/timer_tr/ring_img");
    auto* left = n->Find<Text>("filled_tr/timer_tr/left_txt");
    auto* bar = n->Find<Slider>("filled_tr/bar_tr");
    ValueTo(0, 1, 15,
            [=](float part) {
                ring->SetFill(1 - part);
                bar->SetValue(part);
                left->SetText(std::to_string(static_cast<int>(std::ceil(15 * (1 - part)))));
            })
        .SetEase(eEase::eLinear)
        .SetLoops(-1)
        .SetOwner(n);
    for (int i = 1; i <= 4; ++i)
        if (Node* card = n->Find(fmt::format("cards_tr/hand_tr/card{}", i)))
            card->Get<Button>()->onClick.Set([card] {
                const bool shown = card->GetLocalEuler().y == 0;
                KillTweens(card, true);
                RotateTo(card, {0, shown ? 180.f : 0.f, 0}, .4f);
            });
}

void Effects(Node* page) {
    Node* n = Make("effects", page);
    if (!n) return;
    auto* gold = NumberShowAni::Get(n->Find("amount_tr/purse_tr/gold_txt"));
    gold->mPositiveCol_ = Color::Hex(0x7fe08a);
    gold->mNegativeCol_ = Color::Hex(0xff8a73);
    gold->InitFromNum(12'500);
    for (auto [button, by] : {std::pair("amount_tr/win_btn", 2500), std::pair("amount_tr/lose_btn", -1500)})
        Click(n, button, [gold, by = by] {
            gold->SetCurrentAddNum(by);
            gold->ShowAni();
        });

    n->Find<Effect>("light_tr/coin_tr/rays_img")->Play("turn", true);
    Node* ribbon = n->Find("party_tr/ribbon_tr");
    auto party = [ribbon, stars = n->Find<Particles>("party_tr/burst_tr")] {
        stars->Burst(40);
        KillTweens(ribbon, true);
        ribbon->SetLocalScale(.3f);
        ScaleTo(ribbon, Vec3(1), .5f).SetEase(eEase::eOutBack);
    };
    Click(n, "party_tr/party_btn", party);
    party();

    // The page may be left while all is dark.
    struct Light : Component {
        void OnDestroy() override { MsgMgr::Instance()->SendMsg(0, eMsg::eUIBacking, false); }
    };
    UIRenderUtil::Instance();
    Node* tools = n->Find("dark_tr");
    Click(n, "dark_tr/dark_btn", [tools, isDark = false]() mutable {
        isDark = !isDark;
        tools->GetOrAdd<Light>();
        MsgMgr::Instance()->SendMsg(0, eMsg::eUIBacking, isDark);
        UIRenderUtil::HighLightAll(tools->Find("tools_tr/pick_btn"), isDark);
        UIRenderUtil::HighLightAll(tools->Find("dark_btn"), isDark);
        tools->Find<Text>("dark_btn/dark_txt")->SetText(isDark ? "Light again" : "Point it out");
    });
    Click(n, "dark_tr/blur_btn", [page] {
        Canvas* canvas = CanvasOf(page);
        Node* popUp = Engine::Get().GetAssets().Make("prefab/gallery/blurred", canvas->GetNode());
        BlurImageEffect::Get(popUp->Find<RawImage>("ground_img"))->ShowEffect(popUp->Find("panel_tr"));
        Click(popUp, "panel_tr/close_btn", [popUp] { popUp->Destroy(); });
    });
}

void Dialogs(Node* page) {
    Node* n = Make("dialogs", page);
    if (!n) return;
    Click(n, "toast_tr/toast_btn", [] { TipsMessage::Open(Localization::GetStr("SHARED_33")); });
    Click(n, "box_tr/box_btn", [] {
        UIManager::Instance()->OpenMessageBox(
            Localization::GetStr("SHARED_22"), Localization::GetStr("SHARED_34"), [] {},
            Localization::GetStr("SHARED_9"), [] {}, Localization::GetStr("SHARED_10"));
    });
    Click(n, "busy_tr/busy_btn", [] {
        MsgHideView::Create();
        MsgHideView::SetShow("gallery", "gallery", true);
        After(3, [] { MsgHideView::SetShow("gallery", "gallery", false); });
    });
    Click(n, "back_tr/back_btn", [] {
        if (auto* box = AndroidBackMessageBox::Instance())
            box->SetDataWithLocalKey("SHARED_22", "QUIT_GAME_02", "QUIT_GAME_01", "LOBBY_STATS_6", {}, {});
    });
}

void Scripts(Node* page) {
    Node* n = Make("scripts", page);
    if (!n) return;
    Click(n, "view_tr/script_btn",
          [] { UIManager::Instance()->OpenView("lua_example_view", {Localization::GetStr("PHRASE_CHAT_1")}, true); });
}

void TableBar(Node* page) {
    Node* root = Engine::Get().GetAssets().Make("prefab/gallery/table_bar", page);
    if (!root) return;
    RoomHooks::Get().onlineRewards = {
        .show = [](Node*, bool) {}, .getSchedule = [] { return "2/5"; }, .getCount = [] { return 2; }};
    /// Lives as long as the page.
    struct Bar : Component {
        std::unique_ptr<GameCommonBtn> bar;
        Bar() = default;
        Bar(const Bar&) = delete;
    };
    root->Add<Bar>()->bar =
        std::make_unique<GameCommonBtn>(root, nullptr, [] { TipsMessage::Open("Here the rules open."); });
}

}  // namespace

void AddOwnPages() {
    AddGalleryPage("Buttons", Buttons);
    AddGalleryPage("Controls", Controls);
    AddGalleryPage("Lists", Lists);
    AddGalleryPage("Texts", Texts);
    AddGalleryPage("Pictures", Pictures);
    AddGalleryPage("Effects", Effects);
    AddGalleryPage("Dialogs", Dialogs);
    AddGalleryPage("Table bar", TableBar);
    AddGalleryPage("Scripts", Scripts);
}

}  // namespace cr
