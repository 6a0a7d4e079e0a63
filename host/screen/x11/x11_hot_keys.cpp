/*
 * Registers two key combinations with the X server and calls back when one is pressed, even if
 * another program has the focus. `grab` finds the keycode and fills `codes_`, in which `follow`
 * looks up the key presses that arrive on the socket. Either both keys are grabbed or no object is
 * returned.
 */
#include "host/screen/hot_keys.h"
#include <QSocketNotifier>
#include <xcb/xcb.h>

namespace {

/// Ctrl+Shift+O and Ctrl+Shift+R.
class X11HotKeys : public HotKeys {
public:
    explicit X11HotKeys(std::function<void(Key)> pressed)
        : pressed_(std::move(pressed)),
          events_(xcb_get_file_descriptor(x_), QSocketNotifier::Read) {
        QObject::connect(&events_, &QSocketNotifier::activated, &events_, [this] { follow(); });
    }
    ~X11HotKeys() override { xcb_disconnect(x_); }

    /// Fails if another program uses the key.
    bool grab(Key key, xcb_keysym_t symbol) {
        if (xcb_connection_has_error(x_)) return false;
        const xcb_setup_t *setup = xcb_get_setup(x_);
        const xcb_window_t root = xcb_setup_roots_iterator(setup).data->root;
        const auto map = own(xcb_get_keyboard_mapping_reply(x_,
            xcb_get_keyboard_mapping(
                x_, setup->min_keycode, uint8_t(setup->max_keycode - setup->min_keycode + 1)),
            nullptr));
        if (!map) return false;
        const std::span symbols(xcb_get_keyboard_mapping_keysyms(map.get()),
            size_t(xcb_get_keyboard_mapping_keysyms_length(map.get())));
        const auto found = std::ranges::find(symbols, symbol);
        if (found == symbols.end()) return false;
        // The table has `keysyms_per_keycode` entries for each keycode. With 7 of them and a
        // lowest keycode of 8, index 170 means 8 + 170 / 7 = 32.
        const auto code = xcb_keycode_t(
            setup->min_keycode + (found - symbols.begin()) / map->keysyms_per_keycode);
        codes_[code] = key;
        // Caps Lock and Num Lock are modifiers too
        for (const int lock :
            {0, int(XCB_MOD_MASK_LOCK), int(XCB_MOD_MASK_2), XCB_MOD_MASK_LOCK | XCB_MOD_MASK_2}) {
            // A grab matches only the exact set of modifiers, so each combination of the locks
            // needs its own.
            const auto held = uint16_t(XCB_MOD_MASK_CONTROL | XCB_MOD_MASK_SHIFT | lock);
            if (own(xcb_request_check(x_,
                    xcb_grab_key_checked(
                        x_, true, root, held, code, XCB_GRAB_MODE_ASYNC, XCB_GRAB_MODE_ASYNC))))
                return false;
        }
        return true;
    }

private:
    template <class T> static std::unique_ptr<T, decltype(&free)> own(T *reply) {
        return {reply, &free};
    }

    void follow() {
        // Reads all waiting events, since one activation of the notifier may stand for several.
        // The mask removes the bit that marks events sent by programs.
        while (const auto event = own(xcb_poll_for_event(x_)))
            if ((event->response_type & 0x7f) == XCB_KEY_PRESS)
                pressed_(
                    codes_[reinterpret_cast<const xcb_key_press_event_t *>(event.get())->detail]);
    }

    const std::function<void(Key)> pressed_;
    // Declared before `events_`, which needs the connection for its descriptor.
    xcb_connection_t *const x_ = xcb_connect(nullptr, nullptr);
    QSocketNotifier events_;
    std::map<xcb_keycode_t, Key> codes_;
};

}  // namespace

/// Returns null if another program uses one of the keys.
extern "C" Q_DECL_EXPORT HotKeys *openHotKeys(const std::function<void(HotKeys::Key)> &pressed) {
    // On failure the connection is closed, which also releases a key that was grabbed already.
    auto keys = std::make_unique<X11HotKeys>(pressed);
    return keys->grab(HotKeys::Once, 'o') && keys->grab(HotKeys::Toggle, 'r') ? keys.release()
                                                                              : nullptr;
}
