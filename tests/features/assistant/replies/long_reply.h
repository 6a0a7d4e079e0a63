#pragma once
#include <QString>

/// Markdown with all supported elements.
inline const QString longReply =
    uR"(They mean the same. 〜ちゃう is how 〜てしまう sounds **among “friends”**는, and *never* in a `letter`.

## How to build them

| Dictionary form | Written, *polite* | Spoken |
|:--|:--|--:|
| 食べる | 食べて**しまう** | 食べ**ちゃう** |
| 飲む | 飲んで**しまう** | 飲ん**じゃう** |

1. **It is done, all of it.** 宿題を全部やってしまった。
   I finished my homework.
2. **Oh no.** 電車に傘を忘れちゃった。
   - on the train
   - in the rain

> 懐かしい！何年ぶり？
> It's been ages!

```
て-form + しまう  **as it is**
```
It costs $5 or $10, see [the list](https://example.com/a_b) and ![a tree](tree.png).

$$R = e^{-t/S}$$

Here $S$ tells how firmly it sits, and \(R\) falls to 90 %.

---

- [ ] Ask *again* tomorrow ~~or never~~)"_qs;
