#!/usr/bin/env python3
"""Makes the sound files of the sample's battle: tools/make_sounds.py (needs oggenc, of vorbis-tools).

Each sound is a function of time. Every run makes the same files.
"""

import array
import math
import pathlib
import random
import subprocess
import wave

RATE = 22050
FOLDER = pathlib.Path(__file__).parent.parent / "sample/sounds"


def sine(frequency, at):
    return math.sin(2 * math.pi * frequency * at)


class Noise:
    """Noise without its parts above a frequency."""

    def __init__(self, seed):
        self.random = random.Random(seed)
        self.level = 0

    def next(self, frequency):
        part = min(1, 2 * math.pi * frequency / RATE)
        self.level += part * (self.random.uniform(-1, 1) - self.level)
        return self.level / math.sqrt(part)


def step(seed):
    noise = Noise(seed)
    return 0.16, lambda t: noise.next(900) * math.exp(-t * 40) * 0.5 + sine(75, t) * math.exp(-t * 35) * 0.5


def swing():
    noise = Noise(3)
    return 0.3, lambda t: noise.next(700 + 5000 * t) * math.sin(math.pi * t / 0.3) ** 2 * 0.4


def hit():
    noise = Noise(4)
    return 0.25, lambda t: (sine(140 - 200 * t, t) * 0.6 + noise.next(3000) * 0.5) * math.exp(-t * 18)


def growl():
    noise = Noise(5)

    def wave_at(t):
        throat = sum(sine(85 * n + 12 * sine(6, t), t) / n for n in range(1, 9))
        return (throat * 0.25 + noise.next(1200) * 0.2) * (0.7 + 0.3 * sine(27, t)) * math.sin(math.pi * t / 0.6)

    return 0.6, wave_at


def bite_of_apple():
    noise = Noise(6)

    def wave_at(t):
        cracks = sum(math.exp(-(t - start) * 90) for start in (0, 0.05, 0.09, 0.16) if t >= start)
        return noise.next(5000) * cracks * 0.4

    return 0.3, wave_at


def click():
    noise = Noise(7)
    return 0.06, lambda t: (sine(900, t) * 0.3 + noise.next(4000) * 0.2) * math.exp(-t * 90)


def bells(notes, apart, length):
    """Notes that start one after the other and fade away."""
    def wave_at(t):
        total = 0
        for number, note in enumerate(notes):
            since = t - number * apart
            if since >= 0:
                frequency = 440 * 2 ** ((note - 69) / 12)
                total += (sine(frequency, since) + 0.3 * sine(3 * frequency, since)) * math.exp(-since * 8)
        return total * 0.3 * min(1, (length - t) * 30)

    return length, wave_at


def lid():
    noise = Noise(8)
    length, chime = bells([76, 83], 0.12, 0.6)

    def wave_at(t):
        creak = sine(210 + 260 * t, t) * (0.5 + 0.5 * sine(34, t)) * math.exp(-t * 14)
        return creak * 0.4 + noise.next(1500) * math.exp(-t * 30) * 0.4 + (chime(t - 0.12) if t >= 0.12 else 0)

    return length, wave_at


def meadow():
    """Eight seconds of music that can be repeated without a gap."""
    beat = 0.25
    tune = [64, 67, 69, 67, 72, 69, 67, 64, 62, 64, 67, 64, 62, 60, 62, 0,
            64, 67, 69, 67, 74, 72, 69, 67, 69, 67, 64, 62, 60, 0, 60, 0]
    bass = [48, 53, 45, 43, 48, 53, 43, 48]

    def pluck(note, since, length):
        if not note:
            return 0
        frequency = 440 * 2 ** ((note - 69) / 12)
        shape = min(1, since * 200) * math.exp(-since * 5) * min(1, max(0, (length - since) * 50))
        return (sine(frequency, since) + 0.3 * sine(2 * frequency, since)) * shape

    def wave_at(t):
        beats = int(t / beat)
        melody = pluck(tune[beats % 32], t - beats * beat, beat)
        low = pluck(bass[beats // 4 % 8], t - beats // 4 * 4 * beat, 4 * beat)
        return melody * 0.3 + low * 0.35

    return 8, wave_at


SOUNDS = {"Step1": step(1), "Step2": step(2), "SwordSwing": swing(), "Hit": hit(), "Growl": growl(),
          "Crunch": bite_of_apple(), "Click": click(), "Lid": lid(), "Fallen": bells([64, 60, 55], 0.16, 0.9),
          "Returned": bells([60, 64, 67, 72], 0.09, 0.8), "MeadowMusic": meadow()}


def main():
    FOLDER.mkdir(parents=True, exist_ok=True)
    for name, (length, wave_at) in SOUNDS.items():
        samples = array.array("h", (int(32000 * max(-1, min(1, wave_at(i / RATE)))) for i in range(int(length * RATE))))
        plain = FOLDER / f"{name}.wav"
        with wave.open(str(plain), "wb") as file:
            file.setnchannels(1)
            file.setsampwidth(2)
            file.setframerate(RATE)
            file.writeframes(samples.tobytes())
        subprocess.run(["oggenc", "--quiet", "--serial", "1", "-q", "2", plain], check=True)
        plain.unlink()


if __name__ == "__main__":
    main()
