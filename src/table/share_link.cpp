/*
 * Ties a button to sharing on Facebook, and shows it only while the current login is a Facebook
 * one.
 */
#include "table/share_link.h"

#include "boot/login_mgr.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "engine/platform.h"

namespace cr {

static void Share() {
    // Each click initialises first and shares from the callback; if that fails, nothing happens
    // and nobody is told.
    Platform::Get().facebook->Init([](bool ok) {
        if (ok)
            Platform::Get().facebook->Share(Localization::GetStr("LINK_FACEBOOK"),
                                            Localization::GetStr("SHARE_FACEBOOK"), {});
    });
}

void ShareLink::Bind(Node* button) {
    if (!button) return;
    const GameLogin* login = LoginMgr::Instance()->mCurrentLogin;
    // Decided once, at binding: a later change of login shows only after another Bind.
    button->SetActive(login && login->LoginType() == eFaceBook);
    ButtonWarp::Get(button, kClick)->SetClickFunc([](PointerEvent&, Node*) { Share(); });
}

}  // namespace cr
