-- The common message box.
return require "shared/message_box"{ "comPopWindow_view",
    content = require "theme".text{ "content_txt", fill = true, type = 30 },
}
