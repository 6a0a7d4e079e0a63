"""The words of an input method, and how often its texts have them."""
import ctypes


MISSING = -6


class Entry(ctypes.Structure):
    _fields_ = [("kana", ctypes.c_char_p), ("written", ctypes.c_char_p), ("id", ctypes.c_uint)]


class LanguageModel:
    def __init__(self):
        self.library = ctypes.CDLL("libkkc.so.2")
        self.library.kkc_language_model_load.restype = ctypes.c_void_p
        self.library.kkc_language_model_get.restype = ctypes.POINTER(Entry)
        self.library.kkc_language_model_get.argtypes = ctypes.c_void_p, ctypes.c_char_p, ctypes.c_char_p
        self.library.kkc_unigram_language_model_unigram_cost.restype = ctypes.c_double
        self.library.kkc_unigram_language_model_unigram_cost.argtypes = ctypes.c_void_p, ctypes.POINTER(Entry)
        self.model = self.library.kkc_language_model_load(b"sorted3", None)

    def id(self, kana, written):
        word = self.library.kkc_language_model_get(self.model, kana.encode(), written.encode())
        return word[0].id if word else 0

    def likelihood(self, id):
        """How often texts have a word, as a logarithm."""
        return self.library.kkc_unigram_language_model_unigram_cost(self.model, Entry(b"", b"", id)) if id else MISSING
