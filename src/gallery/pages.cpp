/*
 * Fills the gallery's own pages. Each page is a function that makes a template below the node it
 * is given and connects its widgets to small examples. All but the table bar go the same way: Make
 * returns the middle of the sheet, a ViewNodes table turns paths into a struct of pointers, and
 * the handlers are set from it. The handlers keep copies of these plain pointers, so they must not
 * run once the sheet is destroyed; the repeating tweens are owned by the sheet for that reason.
 */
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
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/effect.h"
#include "engine/engine.h"
#include "engine/renderer.h"
#include "engine/widgets.h"
#include "gallery/gallery.h"

namespace cr {
namespace {

struct ButtonsNodes {
    Node *buy, *lock;
    Text* lockWord;
    Node* change;
    Text* changeWord;
    Node *sound, *vibration;
};
// The paths count from middle_tr, the node that Make returns, so Find has to be given that node
// and not the page.
const ViewNodes<ButtonsNodes> kButtons("prefab/gallery/buttons", "middle_tr",
                                       {{"states_tr/buy_btn", &ButtonsNodes::buy},
                                        {"states_tr/lock_btn", &ButtonsNodes::lock},
                                        {"states_tr/lock_btn/lock_txt", &ButtonsNodes::lockWord},
                                        {"wait_tr/change_btn", &ButtonsNodes::change},
                                        {"wait_tr/change_btn/change_txt", &ButtonsNodes::changeWord},
                                        {"switch_tr/sound_tr/switchSound_tr", &ButtonsNodes::sound},
                                        {"switch_tr/vibration_tr/switchVib_tr", &ButtonsNodes::vibration}});

struct ControlsNodes {
    Slider *bet, *level;
    Text *amount, *note;
    Node* tabs;
    Text* about;
};
const ViewNodes<ControlsNodes> kControls("prefab/gallery/controls", "middle_tr",
                                         {{"values_tr/bet_tr", &ControlsNodes::bet},
                                          {"values_tr/level_tr", &ControlsNodes::level},
                                          {"values_tr/bet_txt", &ControlsNodes::amount},
                                          {"values_tr/level_txt", &ControlsNodes::note},
                                          {"lists_tr/tabs_tr", &ControlsNodes::tabs},
                                          {"lists_tr/tab_txt", &ControlsNodes::about}});

struct ListsNodes {
    RecyclingList* players;
    Node *row, *rules;
};
const ViewNodes<ListsNodes> kLists("prefab/gallery/lists", "middle_tr",
                                   {{"players_tr/list_tr", &ListsNodes::players},
                                    {"players_tr/row_tr", &ListsNodes::row},
                                    {"rules_tr/view_tr/content_tr", &ListsNodes::rules}});

struct TextsNodes {
    Text* name;
    Text* follows;  ///< its ground follows it
    Text* hint;
};
const ViewNodes<TextsNodes> kTexts("prefab/gallery/texts", "middle_tr",
                                   {{"fit_tr/short_txt", &TextsNodes::name},
                                    {"styles_tr/lines_tr/follow_tr/follow_txt", &TextsNodes::follows},
                                    {"hint_tr/hint_txt", &TextsNodes::hint}});

struct PicturesNodes {
    Node *gray, *dark;
    Image* ring;
    Text* left;
    Slider* bar;
    std::array<Node*, 4> cards;
};
// The 1 is the number of the first card: the four entries are card1 to card4.
const ViewNodes<PicturesNodes> kPictures("prefab/gallery/pictures", "middle_tr",
                                         {{"states_tr/seats_tr/seat2/head_img", &PicturesNodes::gray},
                                          {"states_tr/seats_tr/seat3/head_img", &PicturesNodes::dark},
                                          {"filled_tr/timer_tr/ring_img", &PicturesNodes::ring},
                                          {"filled_tr/timer_tr/left_txt", &PicturesNodes::left},
                                          {"filled_tr/bar_tr", &PicturesNodes::bar},
                                          {"cards_tr/hand_tr/card{}", &PicturesNodes::cards, 1}});

// Here tools is the whole dark_tr part, not the tools_tr inside it, and dark is the button that
// switches the light.
struct EffectsNodes {
    Node *gold, *win, *lose;
    Effect* rays;
    Node* ribbon;
    Particles* stars;
    Node *party, *tools, *pick, *dark;
    Text* darkWord;
    Node* blur;
};
const ViewNodes<EffectsNodes> kEffects("prefab/gallery/effects", "middle_tr",
                                       {{"amount_tr/purse_tr/gold_txt", &EffectsNodes::gold},
                                        {"amount_tr/win_btn", &EffectsNodes::win},
                                        {"amount_tr/lose_btn", &EffectsNodes::lose},
                                        {"light_tr/coin_tr/rays_img", &EffectsNodes::rays},
                                        {"party_tr/ribbon_tr", &EffectsNodes::ribbon},
                                        {"party_tr/burst_tr", &EffectsNodes::stars},
                                        {"party_tr/party_btn", &EffectsNodes::party},
                                        {"dark_tr", &EffectsNodes::tools},
                                        {"dark_tr/tools_tr/pick_btn", &EffectsNodes::pick},
                                        {"dark_tr/dark_btn", &EffectsNodes::dark},
                                        {"dark_tr/dark_btn/dark_txt", &EffectsNodes::darkWord},
                                        {"dark_tr/blur_btn", &EffectsNodes::blur}});

struct DialogsNodes {
    Node *toast, *box, *busy, *back;
};
const ViewNodes<DialogsNodes> kDialogs("prefab/gallery/dialogs", "middle_tr",
                                       {{"toast_tr/toast_btn", &DialogsNodes::toast},
                                        {"box_tr/box_btn", &DialogsNodes::box},
                                        {"busy_tr/busy_btn", &DialogsNodes::busy},
                                        {"back_tr/back_btn", &DialogsNodes::back}});

struct ScriptsNodes {
    Node* open;
};
const ViewNodes<ScriptsNodes> kScripts("prefab/gallery/scripts", "middle_tr",
                                       {{"view_tr/script_btn", &ScriptsNodes::open}});

struct PlayerRow {
    Text *place, *name, *gold;
    Image* head;
};
// Starts at the row itself, not at middle_tr, so that it can be looked up in each copy of the row
// that the list hands over.
const ViewNodes<PlayerRow> kPlayerRow("prefab/gallery/lists", "middle_tr/players_tr/row_tr",
                                      {{"place_txt", &PlayerRow::place},
                                       {"name_txt", &PlayerRow::name},
                                       {"gold_txt", &PlayerRow::gold},
                                       {"head_img", &PlayerRow::head}});

struct BlurredNodes {
    RawImage* ground;
    Node *panel, *close;
};
// Has no inner root: the paths start at the top of the pop-up.
const ViewNodes<BlurredNodes> kBlurred("prefab/gallery/blurred", {{"ground_img", &BlurredNodes::ground},
                                                                  {"panel_tr", &BlurredNodes::panel},
                                                                  {"panel_tr/close_btn", &BlurredNodes::close}});

/// The sheet's template; what the code below looks for stands on its middle.
Node* Make(const char* name, Node* page) {
    Node* sheet = Engine::Get().GetAssets().Make(std::string("prefab/gallery/") + name, page);
    // Null if the template could not be made or has no middle_tr. The page functions test for this
    // before they look up any node.
    return sheet ? sheet->Find("middle_tr") : nullptr;
}

// Whatever the function captures has to stay valid for as long as the button can be clicked.
void Click(Node* button, Action then) {
    ButtonWarp::Get(button, kClick)->SetClickFunc(std::move(then));
}

void Buttons(Node* page) {
    Node* sheet = Make("buttons", page);
    if (!sheet) return;
    const ButtonsNodes n = kButtons.Find(sheet);
    auto* buy = ButtonWarp::Get(n.buy, kClick);
    // The key of the text that a click shows while the button is disabled; the click function set
    // below runs only in the normal state.
    buy->mDisableStr("SHARED_33");
    buy->SetBtnState(ButtonWarp::eDisable);
    buy->SetClickFunc([] { TipsMessage::Open("50,000 chips are yours"); });
    Click(n.lock, [buy, label = n.lockWord] {
        // The button's own state is the only record, so no second flag can disagree with it. The
        // label names what the next click will do: after unlocking it says "Lock".
        const bool locked = buy->mState() == ButtonWarp::eDisable;
        buy->SetBtnState(locked ? ButtonWarp::eNormal : ButtonWarp::eDisable);
        label->SetText(locked ? "Lock" : "Unlock");
    });

    // The time of the last switch is shared by the function that reads it and the one that writes
    // it, and lives as long as either of them. It starts at -10 so that it already lies ten
    // seconds back at time 0 and the first click does not have to wait.
    auto last = std::make_shared<double>(-10);
    auto get = [last] { return *last; };
    Click(n.change, GameCommonBtn::SwitchBtnClick(n.changeWord, {}, get, [last](double t) { *last = t; }));

    // The switches read and write the system settings themselves, so a change made here stays
    // after the page is closed.
    auto* settings = SystemSetting::Instance();
    n.sound->GetOrAdd<SwitchBtn>()->Init([=] { return settings->Sound(); }, [=](bool on) { settings->SetSound(on); },
                                         17, -1);
    n.vibration->GetOrAdd<SwitchBtn>()->Init([=] { return settings->Vibration(); },
                                             [=](bool on) { settings->SetVibration(on); }, 18, kClick);
}

void Controls(Node* page) {
    Node* sheet = Make("controls", page);
    if (!sheet) return;
    const ControlsNodes n = kControls.Find(sheet);
    // One value drives all three widgets: a bet of 1800 sets the level to 1800 / 5000 = 0.36 and
    // the note to "36 % of the limit".
    auto show = [n](float value) {
        n.amount->SetText(NumberShow::GetShowNumber(static_cast<int64_t>(value), false, false));
        const float part = value / 5000;
        n.level->SetValue(part);
        n.note->SetText(fmt::format("{:.0f} % of the limit", part * 100));
    };
    n.bet->onChange.Set(show);
    // The page calls show itself right after this, so the first amount and level do not depend on
    // onChange.
    n.bet->SetValue(1800, false);
    show(1800);
    const char* notes[] = {"Best players since midnight", "Best players since Monday", "Best players ever"};
    for (int i = 0; i < 3; ++i)
        if (auto* tab = n.tabs->GetChild(i)->Get<Toggle>())
            tab->onChange.Set([about = n.about, words = notes[i]](bool on) {
                // Only the tab that goes on writes its words. The one that goes off is ignored, so
                // it does not matter which of the two reports first.
                if (on) about->SetText(words);
            });
    n.about->SetText(notes[0]);
}

void Lists(Node* page) {
    Node* sheet = Make("lists", page);
    if (!sheet) return;
    const ListsNodes n = kLists.Find(sheet);
    // Every field is set from the index alone, so a node that has shown one row can be filled
    // again for another.
    n.players->Setup(n.row, [](Node* node, int i) {
        static constexpr const char* kNames[] = {
            "Asha", "Vikram the Patient", "Meera", "Old Banyan", "Zoya", "Kabir", "Lakshmi", "Omar",
            "Tara", "Fifty-Two"};
        const PlayerRow row = kPlayerRow.Find(node);
        row.place->SetText(NumberShow::GetShowNumber(i + 1, false, false));
        // As 7 and 10 share no factor, ten rows in succession show ten different names: rows 0, 1
        // and 2 take entries 0, 7 and 4.
        row.name->SetText(kNames[i * 7 % 10]);
        // Whole division keeps the list in order of wealth: 98,765,432 in the first row,
        // 49,382,716 in the second and 9,876 in the last.
        row.gold->SetText(NumberShow::GetShowNumber(98'765'432 / (i + 1), true, true));
        // Goes through the pictures 1 to 12 in steps of five, so the first rows show 1, 6, 11 and
        // 4, and none returns before the thirteenth row.
        row.head->SetSprite(fmt::format("ui_atlas/headImage/photoimg_{}", i * 5 % 12 + 1));
    });
    n.players->SetCount(10'000);
    // The layout is settled first, so that the scroller starts with the final size of the rules.
    Engine::Get().GetLayout().Settle(n.rules);
    AutoLayoutScroller::Get(n.rules)->Work(n.rules);
}

void Texts(Node* page) {
    Node* sheet = Make("texts", page);
    if (!sheet) return;
    const TextsNodes n = kTexts.Find(sheet);
    TextHelper::SetDetailToSimplify(n.name, "Maharani Gayatri of the Seven Rivers", -1, "…");

    // A ground that follows its text.
    Text* words = n.follows;
    auto* size = words->GetNode()->GetOrAdd<CustomSizeFilter>();
    // The width follows the words but stays between 30 and 260, so the ground, which takes its
    // size from the text, has limits too.
    size->mHorClamp = {30, 260};
    size->horizontalFit(CustomSizeFilter::PreferredSize);
    words->GetNode()->GetParent()->GetOrAdd<TextBackLayout>()->mPading = {24, 24, 0, 0};
    auto next = [words, i = 0]() mutable {
        static constexpr const char* kWords[] = {"Hello!", "Well played, everyone", "One more?"};
        words->SetText(kWords[i++ % 3]);
    };
    // This call shows "Hello!" and moves the counter on. The copy handed to OnStep below therefore
    // begins with the second phrase, and after the third it comes back to the first.
    next();
    // An empty timer that repeats without end, used for its steps only. The sheet owns it, so it
    // stops when the page is closed and the text is gone.
    After(1.5f, {}).SetLoops(-1).SetOwner(sheet).OnStep(next);

    // The picture is a tag within the string, so it keeps its place between the words when the
    // line is laid out.
    auto quad = [](const char* name) {
        return fmt::format("<quad name={} size_x=28 size_y=28 x=0.5 y=0.5 size=28 width=1 />", name);
    };
    n.hint->SetText("Each round costs one " + quad("chip") + " and the winner takes the " + quad("gold") +
                    " in the middle.");
}

void Pictures(Node* page) {
    Node* sheet = Make("pictures", page);
    if (!sheet) return;
    const PicturesNodes n = kPictures.Find(sheet);
    UIRenderUtil::GrayAll(n.gray, true);
    UIRenderUtil::ChangeAll(n.dark, UIRenderUtil::eMulColor, true);
    // One run takes 15 seconds, in which the ring empties while the bar fills. The number is
    // rounded up, so halfway through 7.5 is shown as 8, and 15 stands at the start. The even pace
    // of eLinear is what makes it count true seconds.
    ValueTo(0, 1, 15,
            [=](float part) {
                n.ring->SetFill(1 - part);
                n.bar->SetValue(part);
                n.left->SetText(std::to_string(static_cast<int>(std::ceil(15 * (1 - part)))));
            })
        .SetEase(eEase::eLinear)
        .SetLoops(-1)
        .SetOwner(sheet);
    for (Node* card : n.cards)
        card->Get<Button>()->onClick.Set([card] {
            // Read before the running turn is ended below, as that can change the angle. Only a
            // card at exactly 0 counts as shown; one caught in mid-turn is sent back to 0.
            const bool shown = card->GetLocalEuler().y == 0;
            KillTweens(card, true);
            RotateTo(card, {0, shown ? 180.f : 0.f, 0}, .4f);
        });
}

void Effects(Node* page) {
    Node* sheet = Make("effects", page);
    if (!sheet) return;
    const EffectsNodes n = kEffects.Find(sheet);
    auto* gold = NumberShowAni::Get(n.gold);
    gold->mPositiveCol_ = Color::Hex(0x7fe08a);
    gold->mNegativeCol_ = Color::Hex(0xff8a73);
    // The sum that the buttons work on: a win makes it 15,000, and a loss after that 13,500.
    gold->InitFromNum(12'500);
    for (auto [button, by] : {std::pair(n.win, 2500), std::pair(n.lose, -1500)})
        Click(button, [gold, by = by] {
            gold->SetCurrentAddNum(by);
            gold->ShowAni();
        });

    n.rays->Play("turn", true);
    auto party = [ribbon = n.ribbon, stars = n.stars] {
        stars->Burst(40);
        // A tween still running from the last click would go on writing the scale, so it is ended
        // before the ribbon is made small again. With eOutBack the ribbon grows a little beyond
        // full size and then settles at 1.
        KillTweens(ribbon, true);
        ribbon->SetLocalScale(.3f);
        ScaleTo(ribbon, Vec3(1), .5f).SetEase(eEase::eOutBack);
    };
    Click(n.party, party);
    // The party also starts once by itself when the page opens.
    party();

    // The page may be left while all is dark.
    struct Light : Component {
        void OnDestroy() override { Tell(eMsg::eUIBacking, false); }
    };
    UIRenderUtil::Instance();
    // The flag lives in the handler, so it starts as false each time the page is built.
    Click(n.dark, [n, isDark = false]() mutable {
        isDark = !isDark;
        // Added at the first click and found again at later ones. It sits on a node of the sheet,
        // so its OnDestroy turns the light on again when the page goes.
        n.tools->GetOrAdd<Light>();
        Tell(eMsg::eUIBacking, isDark);
        UIRenderUtil::HighLightAll(n.pick, isDark);
        // The button is lifted out of the dark together with the tool, because the next click on
        // it has to bring the light back.
        UIRenderUtil::HighLightAll(n.dark, isDark);
        n.darkWord->SetText(isDark ? "Light again" : "Point it out");
    });
    Click(n.blur, [page] {
        Canvas* canvas = CanvasOf(page);
        // Hangs on the canvas and not on the page, so it can cover the list of pages too. Changing
        // the page does not remove it; its close button does.
        Node* popUp = Engine::Get().GetAssets().Make("prefab/gallery/blurred", canvas->GetNode());
        const BlurredNodes blurred = kBlurred.Find(popUp);
        BlurImageEffect::Get(blurred.ground)->ShowEffect(blurred.panel);
        Click(blurred.close, [popUp] { popUp->Destroy(); });
    });
}

void Dialogs(Node* page) {
    Node* sheet = Make("dialogs", page);
    if (!sheet) return;
    const DialogsNodes n = kDialogs.Find(sheet);
    // The text is looked up at the click, so it is in the language chosen by then.
    Click(n.toast, [] { TipsMessage::Open(Localization::GetStr("SHARED_33")); });
    Click(n.box, [] {
        // Both answers have empty actions, as the box is only there to be looked at.
        UIManager::Instance()->OpenMessageBox(
            Localization::GetStr("SHARED_22"), Localization::GetStr("SHARED_34"), [] {},
            Localization::GetStr("SHARED_9"), [] {}, Localization::GetStr("SHARED_10"));
    });
    Click(n.busy, [] {
        MsgHideView::Create();
        MsgHideView::SetShow("gallery", "gallery", true);
        // The same two names have to be given as when it was shown. This timer has no owner,
        // unlike the one in Texts, so the cover is lifted even if the page has been left within
        // the 3 seconds.
        After(3, [] { MsgHideView::SetShow("gallery", "gallery", false); });
    });
    Click(n.back, [] {
        // If there is no such box at the moment, the click does nothing.
        if (auto* box = AndroidBackMessageBox::Instance())
            box->SetDataWithLocalKey("SHARED_22", "QUIT_GAME_02", "QUIT_GAME_01", "LOBBY_STATS_6", {}, {});
    });
}

void Scripts(Node* page) {
    Node* sheet = Make("scripts", page);
    if (!sheet) return;
    const ScriptsNodes n = kScripts.Find(sheet);
    // The greeting in the braces is handed to the script's view as its argument.
    Click(n.open,
          [] { UIManager::Instance()->OpenView("lua_example_view", {Localization::GetStr("PHRASE_CHAT_1")}, true); });
}

void TableBar(Node* page) {
    Node* root = Engine::Get().GetAssets().Make("prefab/gallery/table_bar", page);
    if (!root) return;
    // Set before the bar is made, so that its first questions get these answers. The hooks are
    // shared by the whole program and keep them after the page is closed.
    RoomHooks::Get().onlineRewards = {
        .show = [](Node*, bool) {}, .getSchedule = [] { return "2/5"; }, .getCount = [] { return 2; }};
    /// Lives as long as the page.
    struct Bar : Component {
        std::unique_ptr<GameCommonBtn> bar;
        // Deleting the copy constructor removes the implicit default one, which Add needs to make
        // the component.
        Bar() = default;
        Bar(const Bar&) = delete;
    };
    root->Add<Bar>()->bar =
        std::make_unique<GameCommonBtn>(root, nullptr, [] { TipsMessage::Open("Here the rules open."); });
}

}  // namespace

// The order here is the order of the tabs, and the first page is the one that the gallery opens
// with. The names also become the names of the tab nodes, by which ChoosePage and the tests find
// them, so a new name has to be changed there too.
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
