# Effects of windows and battles. They move pictures of ql_resource/effect/image/; particles lie in effect/.
# Each name may stand for several colours. The table of effects names them by these files.

# ---- Something waits to be touched: these go round.
effect glow-{warm=#ffd257,green=#6fe08c,blue=#68b6ff,purple=#c08cff,orange=#ff9a3c}.effect loop
  sprite glow.png size=1.3 color=$1 add
    size 0:1.1 0.8:1.5 1.6:1.1
    light 0:90 0.8:200 1.6:90
effect glow-alarm.effect loop
  sprite glow.png color=#ff6a50 add
    size 0:1.1 0.3:1.6 0.6:1.1
    light 0:80 0.3:230 0.6:80
effect frame-{light=#ffe39a,blue=#68b6ff,purple=#c08cff,orange=#ff9a3c}.effect loop
  sprite square.png color=$1 add
    light 0:110 0.6:255 1.2:110
    size 0:0.96 0.6:1 1.2:0.96
  sprite twinkle.png at=40,40 color=$1 add
    size 0:0 0.2:0.7 0.5:0 1.2:0
    turn 0:0 0.5:90 1.2:90
  sprite twinkle.png at=-40,-36 color=$1 add
    size 0:0 0.6:0 0.8:0.7 1.1:0 1.2:0
effect button-light.effect loop
  sprite oblong.png color=#ffe39a add
    light 0:110 0.6:255 1.2:110
  sprite twinkle.png at=66,24 color=#ffe39a add
    size 0:0 0.2:0.7 0.5:0 1.2:0
    turn 0:0 0.5:90 1.2:90
  sprite twinkle.png at=-66,-22 color=#ffe39a add
    size 0:0 0.6:0 0.8:0.7 1.1:0 1.2:0
effect row-light.effect loop
  sprite row.png color=#ffe39a add
    light 0:110 0.6:255 1.2:110
effect button-light-big.effect loop
  sprite oblong.png color=#ffe39a size=1.5 add
    light 0:110 0.6:255 1.2:110
  sprite twinkle.png at=100,32 color=#ffe39a add
    size 0:0 0.2:0.9 0.5:0 1.2:0
    turn 0:0 0.5:90 1.2:90
  sprite twinkle.png at=-100,-30 color=#ffe39a add
    size 0:0 0.6:0 0.8:0.9 1.1:0 1.2:0
effect tile-light.effect loop
  sprite oblong.png color=#ffe39a size=0.78 add
    light 0:110 0.6:255 1.2:110
effect rays.effect 8 loop
  sprite rays.png color=#ffd257 size=1.5 add light=110
    turn 0:0 8:180/line
  sprite glow.png color=#ffd257 size=2.2 add light=120
# Behind somebody who presents himself.
effect entrance.effect 8 loop
  sprite quay.png at=0,-30 color=#6a6a98
  sprite rays.png color=#ffd257 size=1.5 add light=110
    turn 0:0 8:180/line
  sprite glow.png color=#ffd257 size=2.2 add light=120
# Behind a hero who has grown: it follows him when he steps aside for the sheet about it.
effect glory.effect
  sprite rays.png color=#ffd257 size=2.4 add
    at 0:0,0 2.8:0,0 3.42:-270,0/out 600:-270,0
    light 0:0 0.3:190 600:190
    turn 0:0 600:13500/line
  sprite glow.png color=#ffd257 size=3 add
    at 0:0,0 2.8:0,0 3.42:-270,0/out 600:-270,0
    light 0:0 0.3:150 600:150
# A button or a place that appears.
effect revealed.effect
  sprite rays.png color=#ffd257 add
    size 0:0.4 0.3:1.5/out 2.4:1.5
    light 0:0 0.2:200 1.6:160 2.4:0
    turn 0:0 2.4:60/line
  sprite glow.png color=#ffd257 size=2.2 add
    light 0:0 0.2:200 2.4:0
effect shine.effect loop
  sprite twinkle.png at=-26,18 add
    size 0:0 0.3:0.8 0.6:0 2.4:0
  sprite twinkle.png at=22,-10 add
    size 0:0 0.8:0 1.1:0.6 1.4:0 2.4:0
  sprite twinkle.png at=6,28 add
    size 0:0 1.6:0 1.9:0.7 2.2:0 2.4:0
# On tabs that can be pulled out of the edge of the screen, and pushed in again.
effect tab-{out=180,in=0}.effect loop
  sprite arrow.png turn=$1 size=0.55
    at 0:0,-3 0.6:0,4 1.2:0,-3
# A ring of light around a figure: half of it behind him, half in front.
effect ring-{back=40,front=-40}.effect 3 loop
  sprite aim.png at=0,-40 size=1.5 color=#ffd257 add
    light 0:130 1.5:220 3:130
  sprite twinkle.png color=#ffe9a8 add
    at 0:-80,-40 1.5:80,-40 3:-80,-40
    light 0:0 0.75:$1*6 1.5:0 3:0
  particles ql_resource/effect/embers.plist at=0,-40
# The same around somebody's feet.
effect ring-feet-{back=40,front=-40}.effect 3 loop
  sprite aim.png size=1.5 color=#ffd257 add
    light 0:130 1.5:220 3:130
  sprite twinkle.png color=#ffe9a8 add
    at 0:-80,0 1.5:80,0 3:-80,0
    light 0:0 0.75:$1*6 1.5:0 3:0
  particles ql_resource/effect/embers.plist
# The same for small things.
effect rays-small.effect 8 loop
  sprite rays.png color=#ffd257 size=0.8 add light=110
    turn 0:0 8:180/line
  sprite glow.png color=#ffd257 size=1.1 add light=120
effect ring-small-{back=24,front=-24}.effect 3 loop
  sprite aim.png at=0,-24 size=0.9 color=#ffd257 add
    light 0:130 1.5:220 3:130
  sprite twinkle.png color=#ffe9a8 size=0.8 add
    at 0:-48,-24 1.5:48,-24 3:-48,-24
    light 0:0 0.75:$1*10 1.5:0 3:0

# ---- Signs
effect finger.effect loop
  sprite ring.png at=-6,30 add
    size 0:0.2 0.4:0.2 0.9:0.9/out 1:0.9
    light 0:0 0.38:0 0.42:255 0.9:0 1:0
  sprite finger.png at=20,-24
    at 0:26,-34 0.4:14,-16 0.6:14,-16 1:26,-34
effect arrow-down.effect loop
  sprite arrow.png
    at 0:0,12 0.35:0,-4 0.7:0,12
effect arrow.effect loop
  sprite sidearrow.png
    at 0:0,0 0.4:8,0 0.8:0,0
    light 0:150 0.4:255 0.8:150
effect strip-light.effect loop
  sprite glow.png at=0,62 size=10,0.5 color=#ffd257 add
    light 0:60 1.6:170 3.2:60
effect next-line.effect loop
  sprite arrow.png size=0.7
    at 0:0,6 0.35:0,-6 0.7:0,6
    light 0:255 0.35:170 0.7:255
effect plus.effect loop
  sprite plus.png size=1.1
    size 0:1 0.5:1.3 1:1
    light 0:180 0.5:255 1:180
effect wheel.effect 2 loop
  sprite wheel.png
    turn 0:0 2:360/line
effect letter.effect loop
  sprite letter.png
    turn 0:0 0.08:-10 0.16:10 0.24:-8 0.32:0 1.6:0
    size 0:1 0.16:1.1 0.32:1 1.6:1
effect talk.effect loop
  sprite pell.png
    at 0:0,0 0.5:0,4 1:0,0
    turn 0:-1 0.5:1 1:-1
effect warning.effect
  sprite mark.png size=2
    size 0:4 0.2:1.8/in 0.35:2 1.2:2 1.5:3
    light 0:0 0.15:255 1.2:255 1.5:0
  sprite glow.png color=#ff6a50 size=5 add
    light 0:0 0.3:160 0.6:60 0.9:160 1.5:0

# ---- Something has happened
# On the small portrait of a hero: he has learned something, and that was enough for a level.
effect hero-learns.effect
  sprite plus.png size=0.6
    at 0:18,-6 0.6:18,22/out
    light 0:255 0.35:255 0.6:0
effect hero-rises.effect
  sprite glow.png color=#ffe39a add
    size 0:0.3 0.15:1.5/out 0.9:1.2
    light 0:255 0.9:0
  sprite star.png size=0.8
    size 0:0 0.25:0.9/out 0.9:0.7
    turn 0:-40 0.3:0/out
    light 0:255 0.6:255 0.9:0
effect {flash=#ffe39a,burst=#ff9a3c}.effect
  sprite glow.png color=$1 add
    size 0:0.3 0.12:2.2/out 0.7:2.6
    light 0:255 0.2:220 0.7:0
  sprite ring.png color=$1 add
    size 0:0.2 0.55:1.5/out 0.7:1.5
    light 0:255 0.3:200 0.6:0 0.7:0
  sprite rays.png color=$1 add
    size 0:0.2 0.5:0.7/out 0.7:0.7
    turn 0:0 0.7:30
    light 0:200 0.7:0
effect flash-small.effect
  sprite glow.png color=#ffe39a add
    size 0:0.15 0.12:1.1/out 0.7:1.3
    light 0:255 0.2:220 0.7:0
  sprite ring.png color=#ffe39a add
    size 0:0.1 0.55:0.75/out 0.7:0.75
    light 0:255 0.3:200 0.6:0 0.7:0
  sprite rays.png color=#ffe39a add
    size 0:0.1 0.5:0.35/out 0.7:0.35
    turn 0:0 0.7:30
    light 0:200 0.7:0
effect spark.effect
  sprite twinkle.png color=#ffe39a add
    size 0:0.4 0.12:2/out 0.4:0
    turn 0:0 0.4:60
  sprite twinkle.png at=24,16 add
    size 0:0 0.15:0 0.28:1 0.5:0
effect puff.effect
  particles ql_resource/effect/dust.plist
  sprite twinkle.png add
    size 0:0 0.1:1.2 0.3:0 0.6:0
# Something that was drawn lands, and shines if it is precious. Its icon may lie on top: they reach out around it.
effect landed.effect
  particles ql_resource/effect/dust.plist
  sprite glow.png color=#ffe39a add
    size 0:0.8 0.15:1.7/out 0.6:1.9
    light 0:0 0.1:150 0.6:0
effect landed-shine.effect loop
  sprite twinkle.png at=-44,40 add
    size 0:0 0.3:1 0.6:0 2.4:0
  sprite twinkle.png at=46,-14 add
    size 0:0 0.8:0 1.1:0.8 1.4:0 2.4:0
  sprite twinkle.png at=30,46 add
    size 0:0 1.6:0 1.9:0.9 2.2:0 2.4:0
effect star-on.effect
  sprite star.png at=0,0 size=1
    size 0:3.00 0.00:3.00 0.22:0.90/in 0.34:1.15 0.46:1
    light 0:0 0.00:0 0.15:255
  sprite ring.png at=0,0 color=#ffe28a add
    size 0:0 0.20:0.2 0.60:1.10/out
    light 0:0 0.19:0 0.20:255 0.60:0
# As large as the stars in a row.
effect star-lands.effect
  sprite star.png at=0,0 size=0.56
    size 0:1.7 0.22:0.5/in 0.34:0.66 0.46:0.56
    light 0:0 0.15:255
  sprite ring.png at=0,0 color=#ffe28a add
    size 0:0 0.20:0.1 0.60:0.6/out
    light 0:0 0.19:0 0.20:255 0.60:0
effect stars-five.effect
  sprite star.png at=-72,-6 size=0.8
    size 0:2.40 0.00:2.40 0.22:0.72/in 0.34:0.92 0.46:0.8
    light 0:0 0.00:0 0.15:255
  sprite ring.png at=-72,-6 color=#ffe28a add
    size 0:0 0.20:0.2 0.60:0.88/out
    light 0:0 0.19:0 0.20:255 0.60:0
  sprite star.png at=-36,4 size=0.8
    size 0:2.40 0.15:2.40 0.37:0.72/in 0.49:0.92 0.61:0.8
    light 0:0 0.15:0 0.30:255
  sprite ring.png at=-36,4 color=#ffe28a add
    size 0:0 0.35:0.2 0.75:0.88/out
    light 0:0 0.34:0 0.35:255 0.75:0
  sprite star.png at=0,8 size=0.8
    size 0:2.40 0.30:2.40 0.52:0.72/in 0.64:0.92 0.76:0.8
    light 0:0 0.30:0 0.45:255
  sprite ring.png at=0,8 color=#ffe28a add
    size 0:0 0.50:0.2 0.90:0.88/out
    light 0:0 0.49:0 0.50:255 0.90:0
  sprite star.png at=36,4 size=0.8
    size 0:2.40 0.45:2.40 0.67:0.72/in 0.79:0.92 0.91:0.8
    light 0:0 0.45:0 0.60:255
  sprite ring.png at=36,4 color=#ffe28a add
    size 0:0 0.65:0.2 1.05:0.88/out
    light 0:0 0.64:0 0.65:255 1.05:0
  sprite star.png at=72,-6 size=0.8
    size 0:2.40 0.60:2.40 0.82:0.72/in 0.94:0.92 1.06:0.8
    light 0:0 0.60:0 0.75:255
  sprite ring.png at=72,-6 color=#ffe28a add
    size 0:0 0.80:0.2 1.20:0.88/out
    light 0:0 0.79:0 0.80:255 1.20:0
effect stars-small.effect
  sprite star.png at=-48,0 size=0.5
    size 0:1.50 0.00:1.50 0.22:0.45/in 0.34:0.57 0.46:0.5
    light 0:0 0.00:0 0.15:255
  sprite star.png at=-24,0 size=0.5
    size 0:1.50 0.15:1.50 0.37:0.45/in 0.49:0.57 0.61:0.5
    light 0:0 0.15:0 0.30:255
  sprite star.png at=0,0 size=0.5
    size 0:1.50 0.30:1.50 0.52:0.45/in 0.64:0.57 0.76:0.5
    light 0:0 0.30:0 0.45:255
  sprite star.png at=24,0 size=0.5
    size 0:1.50 0.45:1.50 0.67:0.45/in 0.79:0.57 0.91:0.5
    light 0:0 0.45:0 0.60:255
  sprite star.png at=48,0 size=0.5
    size 0:1.50 0.60:1.50 0.82:0.45/in 0.94:0.57 1.06:0.5
    light 0:0 0.60:0 0.75:255
effect stars-1.effect
  sprite star.png at=0,0 size=1.5
    size 0:4.50 0.00:4.50 0.22:1.35/in 0.34:1.72 0.46:1.5
    light 0:0 0.00:0 0.15:255
  sprite ring.png at=0,0 color=#ffe28a add
    size 0:0 0.20:0.2 0.60:1.65/out
    light 0:0 0.19:0 0.20:255 0.60:0
effect stars-2.effect
  sprite star.png at=-56,0 size=1.4
    size 0:4.20 0.00:4.20 0.22:1.26/in 0.34:1.61 0.46:1.4
    light 0:0 0.00:0 0.15:255
  sprite ring.png at=-56,0 color=#ffe28a add
    size 0:0 0.20:0.2 0.60:1.54/out
    light 0:0 0.19:0 0.20:255 0.60:0
  sprite star.png at=56,0 size=1.4
    size 0:4.20 0.30:4.20 0.52:1.26/in 0.64:1.61 0.76:1.4
    light 0:0 0.30:0 0.45:255
  sprite ring.png at=56,0 color=#ffe28a add
    size 0:0 0.50:0.2 0.90:1.54/out
    light 0:0 0.49:0 0.50:255 0.90:0
effect stars-3.effect
  sprite star.png at=-96,-8 size=1.3
    size 0:3.90 0.00:3.90 0.22:1.17/in 0.34:1.49 0.46:1.3
    light 0:0 0.00:0 0.15:255
  sprite ring.png at=-96,-8 color=#ffe28a add
    size 0:0 0.20:0.2 0.60:1.43/out
    light 0:0 0.19:0 0.20:255 0.60:0
  sprite star.png at=96,-8 size=1.3
    size 0:3.90 0.30:3.90 0.52:1.17/in 0.64:1.49 0.76:1.3
    light 0:0 0.30:0 0.45:255
  sprite ring.png at=96,-8 color=#ffe28a add
    size 0:0 0.50:0.2 0.90:1.43/out
    light 0:0 0.49:0 0.50:255 0.90:0
  sprite star.png at=0,14 size=1.7
    size 0:5.10 0.60:5.10 0.82:1.53/in 0.94:1.95 1.06:1.7
    light 0:0 0.60:0 0.75:255
  sprite ring.png at=0,14 color=#ffe28a add
    size 0:0 0.80:0.2 1.20:1.87/out
    light 0:0 0.79:0 0.80:255 1.20:0
# ---- How many stars a hero has: they glitter one after the other.
effect stars-row-1.effect loop
  sprite star.png at=0,0 size=0.42
  sprite twinkle.png at=5,5 add
    size 0:0 0.05:0 0.35:0.4 0.65:0 3:0
effect stars-row-2.effect loop
  sprite star.png at=-12,0 size=0.42
  sprite star.png at=12,0 size=0.42
  sprite twinkle.png at=-7,5 add
    size 0:0 0.05:0 0.35:0.4 0.65:0 3:0
  sprite twinkle.png at=17,5 add
    size 0:0 0.20:0 0.50:0.4 0.80:0 3:0
effect stars-row-3.effect loop
  sprite star.png at=-24,0 size=0.42
  sprite star.png at=0,0 size=0.42
  sprite star.png at=24,0 size=0.42
  sprite twinkle.png at=-19,5 add
    size 0:0 0.05:0 0.35:0.4 0.65:0 3:0
  sprite twinkle.png at=5,5 add
    size 0:0 0.20:0 0.50:0.4 0.80:0 3:0
  sprite twinkle.png at=29,5 add
    size 0:0 0.35:0 0.65:0.4 0.95:0 3:0
effect stars-row-4.effect loop
  sprite star.png at=-36,0 size=0.42
  sprite star.png at=-12,0 size=0.42
  sprite star.png at=12,0 size=0.42
  sprite star.png at=36,0 size=0.42
  sprite twinkle.png at=-31,5 add
    size 0:0 0.05:0 0.35:0.4 0.65:0 3:0
  sprite twinkle.png at=-7,5 add
    size 0:0 0.20:0 0.50:0.4 0.80:0 3:0
  sprite twinkle.png at=17,5 add
    size 0:0 0.35:0 0.65:0.4 0.95:0 3:0
  sprite twinkle.png at=41,5 add
    size 0:0 0.50:0 0.80:0.4 1.10:0 3:0
effect stars-row-5.effect loop
  sprite star.png at=-48,0 size=0.42
  sprite star.png at=-24,0 size=0.42
  sprite star.png at=0,0 size=0.42
  sprite star.png at=24,0 size=0.42
  sprite star.png at=48,0 size=0.42
  sprite twinkle.png at=-43,5 add
    size 0:0 0.05:0 0.35:0.4 0.65:0 3:0
  sprite twinkle.png at=-19,5 add
    size 0:0 0.20:0 0.50:0.4 0.80:0 3:0
  sprite twinkle.png at=5,5 add
    size 0:0 0.35:0 0.65:0.4 0.95:0 3:0
  sprite twinkle.png at=29,5 add
    size 0:0 0.50:0 0.80:0.4 1.10:0 3:0
  sprite twinkle.png at=53,5 add
    size 0:0 0.65:0 0.95:0.4 1.25:0 3:0
effect stars-row-6.effect loop
  sprite star.png at=-60,0 size=0.42
  sprite star.png at=-36,0 size=0.42
  sprite star.png at=-12,0 size=0.42
  sprite star.png at=12,0 size=0.42
  sprite star.png at=36,0 size=0.42
  sprite star.png at=60,0 size=0.42
  sprite twinkle.png at=-55,5 add
    size 0:0 0.05:0 0.35:0.4 0.65:0 3:0
  sprite twinkle.png at=-31,5 add
    size 0:0 0.20:0 0.50:0.4 0.80:0 3:0
  sprite twinkle.png at=-7,5 add
    size 0:0 0.35:0 0.65:0.4 0.95:0 3:0
  sprite twinkle.png at=17,5 add
    size 0:0 0.50:0 0.80:0.4 1.10:0 3:0
  sprite twinkle.png at=41,5 add
    size 0:0 0.65:0 0.95:0.4 1.25:0 3:0
  sprite twinkle.png at=65,5 add
    size 0:0 0.80:0 1.10:0.4 1.40:0 3:0
effect stars-row-7.effect loop
  sprite star.png at=-72,0 size=0.42
  sprite star.png at=-48,0 size=0.42
  sprite star.png at=-24,0 size=0.42
  sprite star.png at=0,0 size=0.42
  sprite star.png at=24,0 size=0.42
  sprite star.png at=48,0 size=0.42
  sprite star.png at=72,0 size=0.42
  sprite twinkle.png at=-67,5 add
    size 0:0 0.05:0 0.35:0.4 0.65:0 3:0
  sprite twinkle.png at=-43,5 add
    size 0:0 0.20:0 0.50:0.4 0.80:0 3:0
  sprite twinkle.png at=-19,5 add
    size 0:0 0.35:0 0.65:0.4 0.95:0 3:0
  sprite twinkle.png at=5,5 add
    size 0:0 0.50:0 0.80:0.4 1.10:0 3:0
  sprite twinkle.png at=29,5 add
    size 0:0 0.65:0 0.95:0.4 1.25:0 3:0
  sprite twinkle.png at=53,5 add
    size 0:0 0.80:0 1.10:0.4 1.40:0 3:0
  sprite twinkle.png at=77,5 add
    size 0:0 0.95:0 1.25:0.4 1.55:0 3:0
effect {level-up=levelup,stronger,success,failed,critical,opened}.effect
  sprite banner-sea.png
    size 0:0,1 0.2:1.05,1/out 0.3:1 1.4:1 1.6:1,0/in
    light 0:0 0.1:255
  sprite $1.png at=0,6
    size 0:2.4 0.25:0.95/in 0.35:1 1.4:1 1.6:1.2
    light 0:0 0.12:255 1.4:255 1.6:0
  particles ql_resource/effect/confetti.plist at=0,20
effect victory.effect
  sprite rays.png color=#ffd257 size=3 add
    light 0:0 0.4:170 1.8:170 2.6:0
    turn 0:0 2.6:60/line
  sprite glow.png color=#ffd257 add
    size 0:0 0.3:3.4/out 2.6:2.6
    light 0:180 1.4:90 2.6:0
  particles ql_resource/effect/confetti.plist at=0,160
# Over the page that tells what a battle has brought: the banner, and above it the stars that were earned.
effect won.effect
  sprite rays.png color=#ffd257 at=0,-20 size=2.4 add
    light 0:0 0.4:150 2.6:150
    turn 0:0 2.6:60/line
  sprite banner.png at=0,-34
    size 0:0,1 0.25:1.08,1/out 0.35:1 2.6:1
  sprite victory.png at=0,-26
    size 0:2.6 0.4:0.94/in 0.5:1.03 0.6:1 2.6:1
    light 0:0 0.2:0 0.3:255 2.6:255
  particles ql_resource/effect/confetti.plist at=0,60
effect won-{1,2,3}.effect
  effect ql_resource/effect/stars-$1.effect at=0,41
# Where no stars stand above it. In the corps' dungeon both of these banners hang lower than elsewhere.
effect won-alone.effect
  effect ql_resource/effect/won.effect at=0,42
# Before the page that tells about a lost battle: it makes room for it.
effect lost.effect
  sprite banner-steel.png
    at 0:0,240 0.5:0,0/bounce 1.5:0,0 1.8:0,120/in
    light 0:255 1.5:255 1.8:0
  sprite defeat.png
    at 0:0,6 1.5:0,6 1.8:0,126/in
    light 0:0 0.5:0 0.9:255 1.5:255 1.8:0
  particles ql_resource/effect/rain.plist at=0,340
effect defeat.effect
  sprite banner-steel.png
    at 0:0,240 0.5:0,10/bounce 2.6:0,10
  sprite defeat.png at=0,16
    light 0:0 0.5:0 0.9:255 2.6:255
effect chest-still.effect
  sprite chest.png
effect chest-shake.effect loop
  sprite glow.png size=1.8 color=#ffd257 add
    light 0:120 0.5:220 1:120
  sprite chest.png
    turn 0:0 0.08:-5 0.16:5 0.24:-4 0.32:3 0.4:0 1:0
effect chest-shake-small.effect loop
  sprite glow.png size=1.26 color=#ffd257 add
    light 0:120 0.5:220 1:120
  sprite chest.png size=0.7
    turn 0:0 0.08:-5 0.16:5 0.24:-4 0.32:3 0.4:0 1:0
effect chest-taken.effect
  sprite chest-open.png
effect chest-open.effect
  sprite rays.png color=#ffd257 add
    size 0:0 0.5:0 0.8:1.6/out 1.8:1.6
    turn 0:0 1.8:50/line
    light 0:0 0.5:0 0.7:220 1.5:200 1.8:0
  sprite chest.png
    turn 0:0 0.1:-7 0.2:7 0.3:-7 0.4:7 0.5:0
    light 0:255 0.5:255 0.52:0 1.8:0
  sprite chest-open.png
    size 0:1 0.5:1 0.62:1.18/out 0.8:1 1.8:1
    light 0:0 0.48:0 0.5:255 1.8:255
# What a monster leaves: it opens at once, and is gone when what was in it has landed.
effect chest-found.effect
  sprite rays.png color=#ffd257 add
    size 0:0 0.14:0 0.35:0.95/out 1.1:0.95
    turn 0:0 1.1:30/line
    light 0:0 0.14:0 0.3:210 0.8:190 1.1:0
  sprite chest.png size=0.58
    light 0:255 0.16:255 0.18:0 1.1:0
  sprite chest-open.png
    size 0:0.58 0.16:0.58 0.24:0.68/out 0.38:0.58 1.1:0.58
    light 0:0 0.14:0 0.16:255 0.9:255 1.1:0
effect anvil.effect
  sprite anvil.png at=0,-24
    light 0:255 1:255 1.15:0
  sprite hammer.png at=24,40
    turn 0:20 0.2:-50/in 0.3:10 0.5:-50/in 0.6:10 0.8:-50/in 1:0
    light 0:255 1:255 1.15:0
  sprite twinkle.png color=#ffd257 add
    size 0:0 0.2:0 0.24:1.6 0.34:0 0.5:0 0.54:1.6 0.64:0 0.8:0 0.84:2.2 1.15:0
effect portal.effect loop
  sprite portal.png
    size 0:0.97,1.02 0.8:1.02,0.98 1.6:0.97,1.02
  sprite glow.png size=1.6 color=#c08cff add
    light 0:100 0.8:200 1.6:100
effect coins.effect
  particles ql_resource/effect/coins.plist
  sprite glow.png color=#ffd257 add
    size 0:0.4 0.2:1.6 0.6:1.8
    light 0:220 0.6:0 1.4:0
effect fanfare.effect 2.4
  particles ql_resource/effect/firework.plist at=-120,60
  particles ql_resource/effect/firework.plist at=130,20
  particles ql_resource/effect/confetti.plist at=0,120
effect awaken.effect
  sprite beam.png color=#9fe8ff add
    size 0:0.2,2 0.5:3,2.4 1.6:3.4,2.4 2:0.2,2.4
    light 0:0 0.4:230 1.6:230 2:0
  sprite ring.png color=#9fe8ff add at=0,-60
    size 0:0.2,0.08 1:2,0.7/out 2:2,0.7
    light 0:255 1:0 2:0
  particles ql_resource/effect/rise.plist at=0,-60
effect bottle.effect
  sprite bottle.png
    turn 0:0 0.1:-12 0.2:12 0.3:-12 0.4:12 0.5:0
    light 0:255 0.6:255 0.75:0
  sprite glow.png at=0,30 color=#9fe8ff add
    size 0:0 0.5:0 0.7:2.4/out 1.2:2.6
    light 0:0 0.48:0 0.5:255 1.2:0
  particles ql_resource/effect/rise.plist
effect cracks-ui.effect
  sprite cracks.png size=1.2
    size 0:0.3 0.12:1.25/out 0.2:1.2
    light 0:255 0.6:255 0.9:0

# ---- What lives in the lobby
effect smoke.effect 3 loop
  particles ql_resource/effect/steam.plist
effect birds.effect 9 loop
  sprite bird.png
    at 0:-420,0 9:420,60/line
    size 0:1,1 0.4:1,0.5 0.8:1,1 1.2:1,0.5 1.6:1,1 2.4:1,1 2.8:1,0.5 3.2:1,1 3.6:1,0.5 4:1,1 6:1,1 6.4:1,0.5 6.8:1,1 9:1,1
  sprite bird.png
    at 0:-470,-30 9:380,40/line
    size 0:0.8,0.8 0.5:0.8,0.4 1:0.8,0.8 1.5:0.8,0.4 2:0.8,0.8 4:0.8,0.8 4.5:0.8,0.4 5:0.8,0.8 9:0.8,0.8
effect rope.effect loop
  sprite rope.png
# Over a part of the journey's map as large as the screen: night, and lanterns that somebody has lit.
effect journey-night.effect 4 loop
  sprite night.png size=4
  sprite glow.png at=-470,196 color=#ffd257 size=1.2 add
    light 0:120 2:230 4:120
  sprite glow.png at=210,170 color=#ffb14a size=0.8 add
    light 0:200 2:90 4:200
  sprite glow.png at=430,150 color=#7fe0c8 size=1 add
    light 0:90 2:210 4:90
  sprite twinkle.png at=-180,270 size=0.5 add
    light 0:90 1:255 4:90
  sprite twinkle.png at=120,286 size=0.4 add
    light 0:255 2:60 4:255
  sprite twinkle.png at=330,262 size=0.5 add
    light 0:160 3:255 4:160
effect cat.effect 2
  sprite cat.png at=0,6
    at 0:0,6 0.2:0,14/out 0.4:0,6/in 2:0,6
    size 0:0.5 0.1:0.53,0.47 0.4:0.52,0.48 0.5:0.5 2:0.5
effect rain.effect 2 loop
  particles ql_resource/effect/rain.plist at=0,340

effect edge-{shore,kelp,wrecks,deep,ring,lamprock,ruins}.effect
  sprite edge/$1.png

# ---- Names that code asks for
effect ui/ui_jineng_zhujiao_01.effect loop
  sprite circle.png color=#ffd257 add size=0.73
    light 0:120 0.5:255 1:120
effect ui/ui_jinenganniu_01.effect loop
  sprite square.png color=#ffd257 add size=0.95
    light 0:120 0.5:255 1:120
effect ui/ui_jinenganniu_04.effect
  sprite circle.png color=#68b6ff add size=0.73
    light 0:255 0.4:0
  sprite circle.png color=#68b6ff add
    size 0:0.73 0.4:1.15/out
    light 0:200 0.4:0
# A skill that is charged: its frame glitters. The bar of the lead's energy when it is full.
effect ready.effect 1.6 loop
  sprite twinkle.png color=#fff3c4 at=-21,22 add
    size 0:0 0.3:0.7 0.6:0 1.6:0
  sprite twinkle.png color=#fff3c4 at=24,13 add
    size 0:0 0.6:0 0.9:0.6 1.2:0 1.6:0
  sprite twinkle.png color=#fff3c4 at=-24,-8 add
    size 0:0 1:0 1.3:0.5 1.6:0
# Around the switch that is on: they fight alone.
effect auto-light.effect loop
  sprite circle.png color=#ffe39a size=0.7 add
    light 0:120 0.5:255 1:120
effect bar-tip.effect loop
  sprite glow.png color=#ffe39a at=0,3 size=0.22 add
    light 0:140 0.4:255 0.8:140
effect bar-light.effect loop
  sprite glow.png color=#ffb347 at=0,3 size=2.4,0.22 add
    light 0:90 0.5:220 1:90
effect ui/ui_zhandoukaishi_01.effect
  sprite banner.png
    size 0:0,1 0.2:1.06,1/out 0.3:1 1.2:1 1.4:1,0/in
  sprite fight.png at=0,8
    size 0:3 0.3:0.92/in 0.4:1.05 0.5:1 1.2:1 1.4:2
    light 0:0 0.18:0 0.28:255 1.2:255 1.4:0
# The number that belongs behind the words is drawn by code.
effect ui/public_zhanlitisheng_01.effect class=WidgetFightPowerTipEffect
  sprite glow.png color=#ffd257 add
    size 0:0.5,0.3 0.2:4,0.8 1.6:4,0.8
    light 0:0 0.2:140 1.3:140 1.6:0
  sprite power.png at=-65,0
    at 0:-65,-40 0.25:-65,0/back 1.2:-65,0 1.6:-65,40
    light 0:0 0.2:255 1.2:255 1.6:0
  sprite power.png at=64,0 member=mFighterNumSprite
    at 0:64,-40 0.3:64,0/back 1.2:64,0 1.6:64,40
    light 0:0 0.2:255 1.2:255 1.6:0

# ---- Battles: strokes
effect slash.effect
  sprite slash.png color=#fff0c8 add
    turn 0:-60 0.16:50/out
    light 0:255 0.12:255 0.24:0
    size 0:0.9 0.24:1.25
effect bite.effect
  sprite slash.png color=#ff9a8a add
    turn 0:-20 0.14:30/out
    light 0:255 0.2:0 0.3:0
  sprite slash.png color=#ff9a8a add
    turn 0:200 0.14:160/out
    light 0:255 0.2:0 0.3:0
effect thump.effect
  sprite twinkle.png add
    size 0:0.8 0.08:2.6/out 0.22:0
    turn 0:20 0.22:50
  sprite ring.png color=#ffe39a add
    size 0:0.1 0.25:0.9/out
    light 0:240 0.25:0 0.5:0
  particles ql_resource/effect/dust.plist
effect spark-hit.effect
  sprite glow.png color=#c08cff add
    size 0:0.4 0.1:1.4/out 0.35:1.6
    light 0:255 0.35:0
  sprite twinkle.png color=#e0c8ff add
    size 0:0.8 0.1:3/out 0.3:0
effect splash.effect
  sprite ring.png color=#68d0ff add
    size 0:0.3,0.12 0.4:1.4,0.5/out
    light 0:255 0.4:0 0.9:0
  particles ql_resource/effect/splash.plist
effect bolt.effect
  sprite bolt.png at=0,70 size=1.4
    size 0:1.4,0 0.06:1.4,1.6/out 0.2:1.3,1.5
    light 0:255 0.12:255 0.25:0
  sprite glow.png color=#fff0a0 add
    size 0:0.5 0.1:2.4 0.4:2.6
    light 0:255 0.4:0
effect boom.effect
  sprite glow.png color=#ff9a3c add
    size 0:0.5 0.12:3/out 0.5:3.4
    light 0:255 0.5:0
  sprite ring.png color=#ffe28a add
    size 0:0.2 0.4:1.8/out
    light 0:255 0.4:0 0.8:0
  particles ql_resource/effect/boom.plist
effect wave.effect
  sprite wave.png size=1.5
    at 0:-90,0 0.8:110,0/line
    size 0:0.8,0.2 0.25:1.7,1.7/out 0.6:1.7,1.5 0.8:1.7,0.2
    light 0:200 0.6:255 0.8:0
  particles ql_resource/effect/splash.plist
effect anchor.effect
  sprite anchor.png size=1.3
    at 0:0,320 0.25:0,20/in 0.9:0,20
    light 0:255 0.7:255 0.9:0
  particles ql_resource/effect/dust.plist
effect notes.effect
  sprite note.png
    at 0:-20,0 0.9:-50,90/out
    light 0:255 0.6:255 0.9:0
  sprite note.png
    at 0:10,0 0.15:10,0 0.9:40,110/out
    light 0:0 0.14:0 0.15:255 0.6:255 0.9:0
effect heal.effect
  sprite glow.png color=#6fe08c at=0,20 add
    size 0:0.6,1 0.3:1.3,1.8 0.9:1.3,1.8
    light 0:0 0.3:190 0.9:0
  particles ql_resource/effect/heal.plist
effect entry.effect
  sprite aim.png color=#9fe8ff add
    size 0:0.2 0.3:1.6/out 0.8:1.7
    light 0:255 0.5:200 0.8:0
  sprite beam.png color=#9fe8ff at=0,90 add
    size 0:0.2,0.8 0.25:1.6,0.9 0.7:0.1,0.9
    light 0:0 0.2:230 0.7:0
effect dust.effect
  particles ql_resource/effect/dust.plist

# What flies, to the right
effect {pebble,ball,soup}.effect loop
  sprite $1.png
    turn 0:0 0.5:360/line
effect {coal,ember}.effect loop
  sprite glow.png color=#ff9a3c add light=200 size=0.6
  sprite flame.png
    turn 0:80 0.12:100 0.24:80
  particles ql_resource/effect/flame.plist
effect {harpoon,urchin-spike}.effect loop
  sprite $1.png
effect {ink=#5a4a80,star=#ffe39a}.effect loop
  sprite glow.png color=$1 size=0.7
    size 0:0.7 0.2:0.85 0.4:0.7
  sprite twinkle.png color=$1 add
    turn 0:0 0.4:90/line

# What stays on a fighter
effect {rise=#ffd257,guard=#68b6ff,marker=#ff7a6b}.effect loop
  sprite aim.png color=$1 add
    size 0:0.5 1:1.05/out
    light 0:255 1:0
  sprite aim.png color=$1 add size=0.8 light=150
effect bubble.effect loop
  sprite shell.png
    size 0:1 0.7:1.04,0.97 1.4:1
    light 0:190 0.7:240 1.4:190
effect stars.effect loop
  sprite dizzy.png
    size 0:1 0.35:-1,1 0.7:1
effect frost.effect
  sprite ice.png
    size 0:1,0 0.15:1.05,1.15/out 0.25:1
effect net.effect
  sprite net.png
    size 0:0.2 0.15:1.1/out 0.25:1
effect {mist=steam,steam=steam,flames=flame,drops=tears}.effect 2 loop
  particles ql_resource/effect/$1.plist
effect mud.effect loop
  sprite mud.png
    size 0:1 0.6:1.04,0.95 1.2:1
effect cracks.effect loop
  sprite cracks.png
    light 0:200 0.8:255 1.6:200
effect target.effect 2 loop
  sprite aim.png color=#ff7a6b add
    size 0:1 0.5:1.12 1:1 1.5:1.12 2:1
effect mark.effect 2 loop
  sprite aim.png color=#6fe08c add
    light 0:150 1:230 2:150

# ---- Buildings of the lobby: at rest, and under a finger
# Some stand in the middle of their buttons, the others are counted from the corner.
effect lobby/{journey,lottery,pve,mail,trade,gate}.effect 4 loop
  sprite building/$1.png
    size 0:1 2:1.012,0.992 4:1
effect lobby/{journey,lottery,pve,mail,trade,gate}-pressed.effect loop
  sprite glow.png size=2.6 color=#ffe28a add light=150
  sprite building/$1.png size=1.04
effect lobby/shop.effect 4 loop
  sprite building/shop.png at=140,130
    size 0:1 2:1.012,0.992 4:1
effect lobby/shop-pressed.effect loop
  sprite glow.png at=140,130 size=2.6 color=#ffe28a add light=150
  sprite building/shop.png at=140,130 size=1.04
effect lobby/arena.effect 4 loop
  sprite building/arena.png at=160,130
    size 0:1 2:1.012,0.992 4:1
effect lobby/arena-pressed.effect loop
  sprite glow.png at=160,130 size=2.6 color=#ffe28a add light=150
  sprite building/arena.png at=160,130 size=1.04
effect lobby/huodong.effect 4 loop
  sprite building/huodong.png at=150,140
    size 0:1 2:1.012,0.992 4:1
effect lobby/huodong-pressed.effect loop
  sprite glow.png at=150,140 size=2.6 color=#ffe28a add light=150
  sprite building/huodong.png at=150,140 size=1.04
effect lobby/rank.effect 4 loop
  sprite building/rank.png at=110,125
    size 0:1 2:1.012,0.992 4:1
effect lobby/rank-pressed.effect loop
  sprite glow.png at=110,125 size=2.6 color=#ffe28a add light=150
  sprite building/rank.png at=110,125 size=1.04
effect lobby/corps.effect 4 loop
  sprite building/corps.png at=160,160
    size 0:1 2:1.012,0.992 4:1
effect lobby/corps-pressed.effect loop
  sprite glow.png at=160,160 size=2.6 color=#ffe28a add light=150
  sprite building/corps.png at=160,160 size=1.04
effect lobby/arena-finger.effect loop
  effect ql_resource/effect/finger.effect at=160,130
effect lobby/arena-birds.effect loop
  effect ql_resource/effect/birds.effect at=160,270
effect lobby/corps-light.effect loop
  sprite glow.png at=160,160 color=#ffd257 add
    size 0:1.1 0.8:1.5 1.6:1.1
    light 0:90 0.8:200 1.6:90
effect lobby/boss-runs.effect loop
  sprite glow.png at=150,140 size=2.4 color=#ff6a50 add
    light 0:60 0.5:200 1:60
effect lobby/boss-waits.effect 3 loop
  sprite twinkle.png at=236,222 color=#ffe28a add
    size 0:0 0.4:1 0.8:0 3:0

# ---- The lobby's buttons for what runs at the moment
effect activity/{welfare,week,targets,events,first,vip4,vip6,cat,post,race,crews,returns}.effect 2.4 loop
  sprite activity/$1.png
  sprite twinkle.png at=24,26 add
    size 0:0 0.3:0.6 0.6:0 2.4:0
effect activity/{welfare,crews}-waits.effect loop
  sprite glow.png size=1.3 color=#ffd257 add
    light 0:90 0.5:220 1:90
  sprite activity/$1.png
    turn 0:0 0.1:-6 0.2:6 0.3:0 1:0
effect activity/diamonds.effect 2.4 loop
  sprite twinkle.png at=26,62 add
    size 0:0 0.3:0.8 0.6:0 2.4:0
  sprite twinkle.png at=64,44 add
    size 0:0 1:0 1.3:0.6 1.6:0 2.4:0
effect activity/plus.effect 2.4 loop
  sprite twinkle.png at=-18,2 add
    size 0:0 0.3:0.5 0.6:0 2.4:0
  sprite twinkle.png at=2,-18 add
    size 0:0 1.2:0 1.5:0.4 1.8:0 2.4:0
effect activity/battle.effect 3 loop
  sprite activity/battle.png
    size 0:1 1.5:1.03 3:1
effect activity/battle-pressed.effect loop
  sprite glow.png size=2 color=#ffe28a add light=160
  sprite activity/battle.png size=0.97

# ---- The login screen, from back to front
effect login/sky.effect 12 loop
  sprite login.png
  particles ql_resource/effect/embers.plist at=0,-200
effect login/birds.effect loop
  effect ql_resource/effect/birds.effect
effect login/lamp.effect loop
  sprite glow.png at=-431,-28 size=1.5 color=#ffe28a add
    light 0:110 1.5:220 3:110
effect login/wreck.effect 6 loop
  sprite wreck.png
    turn 0:-1 3:1 6:-1
effect login/heroes.effect 3 loop
  sprite rook.png at=-90,0
    size 0:1 1.5:1.012,0.985 3:1
  sprite wren.png at=70,-14
    size 0:1.01,0.99 1.5:1 3:1.01,0.99
effect login/kelp.effect 5 loop
  sprite kelp.png
    turn 0:-2 2.5:2 5:-2
effect login/light.effect 4 loop
  particles ql_resource/effect/embers.plist at=-300,-240
  particles ql_resource/effect/embers.plist at=300,-240

# ---- The yard of the corps: buildings and notice are counted from the corners of their buttons
effect corps/{dungeon,workshop}.effect 4 loop
  sprite building/corps-$1.png at=150,150
    size 0:1 2:1.01,0.993 4:1
effect corps/{dungeon,workshop}-pressed.effect loop
  sprite glow.png at=150,150 size=2.6 color=#ffe28a add light=150
  sprite building/corps-$1.png at=150,150 size=1.04
effect corps/mine.effect 4 loop
  sprite building/corps-mine.png at=150,130
    size 0:1 2:1.01,0.993 4:1
effect corps/mine-pressed.effect loop
  sprite glow.png at=150,130 size=2.6 color=#ffe28a add light=150
  sprite building/corps-mine.png at=150,130 size=1.04
effect corps/hall.effect 4 loop
  sprite building/corps-hall.png at=230,180
    size 0:1 2:1.01,0.993 4:1
effect corps/hall-pressed.effect loop
  sprite glow.png at=230,180 size=2.6 color=#ffe28a add light=150
  sprite building/corps-hall.png at=230,180 size=1.04
effect corps/shop.effect 4 loop
  sprite building/corps-shop.png at=130,120
    size 0:1 2:1.01,0.993 4:1
effect corps/shop-pressed.effect loop
  sprite glow.png at=130,120 size=2.6 color=#ffe28a add light=150
  sprite building/corps-shop.png at=130,120 size=1.04
effect corps/mirror.effect 4 loop
  sprite building/corps-mirror.png at=130,140
    size 0:1 2:1.01,0.993 4:1
effect corps/mirror-pressed.effect loop
  sprite glow.png at=130,140 size=2.6 color=#ffe28a add light=150
  sprite building/corps-mirror.png at=130,140 size=1.04
effect corps/board.effect 4 loop
  sprite building/corps-board.png at=90,90
    size 0:1 2:1.01,0.993 4:1
effect corps/board-pressed.effect loop
  sprite glow.png at=90,90 size=2.6 color=#ffe28a add light=150
  sprite building/corps-board.png at=90,90 size=1.04
effect corps/notice.effect 8
  sprite corps-notice.png at=330,144
    size 0:0 0.5:0 0.75:1/back 7.4:1 7.8:0
    light 0:0 0.5:0 0.6:255 7.4:255 7.8:0

# ---- Its gold mine
effect corps/cave.effect 3 loop
  sprite glow.png at=-352,92 size=2.4 color=#ffc860 add
    light 0:120 1.1:190 1.9:130 3:120
  sprite glow.png at=352,92 size=2.4 color=#ffc860 add
    light 0:170 0.8:120 2.2:180 3:170
  sprite twinkle.png at=-40,60 add
    size 0:0 0.3:0.8 0.6:0 3:0
  sprite twinkle.png at=70,20 add
    size 0:0 1.2:0 1.5:0.7 1.8:0 3:0
  sprite twinkle.png at=10,110 add
    size 0:0 2:0 2.3:0.6 2.6:0 3:0
effect corps/pick.effect 3 loop
  sprite pick.png at=110,-60 turn=24
effect corps/digging.effect 1.5
  sprite pick.png at=70,30
    turn 0:-50 0.25:40/in 0.45:-50/out 0.7:40/in 0.9:-50/out 1.15:40/in 1.5:40
    light 0:255 1.3:255 1.5:0
  sprite spark.png at=10,20 size=2 add
    light 0:0 0.24:0 0.26:255 0.42:0 0.69:0 0.71:255 0.87:0 1.14:0 1.16:255 1.4:0
  sprite corps-nugget.png at=0,0
    at 0:0,10 0.25:0,10 0.7:-110,-150/in
    turn 0:0 0.7:-300/line
    light 0:0 0.24:0 0.26:255 0.7:255 0.75:0
  sprite corps-nugget.png at=0,0 size=0.8
    at 0:0,10 0.7:0,10 1.15:120,-170/in
    turn 0:0 1.15:300/line
    light 0:0 0.69:0 0.71:255 1.15:255 1.2:0
  sprite corps-nugget.png at=0,0 size=1.2
    at 0:0,10 1.15:0,10 1.48:-30,-160/in
    light 0:0 1.14:0 1.16:255 1.45:255 1.5:0
effect corps/heap-{large,middle,small}.effect 3 loop
  sprite corps-heap-$1.png
  sprite twinkle.png at=12,14 add
    size 0:0 1:0 1.3:0.5 1.6:0 3:0
effect corps/lucky.effect 1.4
  sprite rays.png color=#ffe28a add
    size 0:0.2 0.2:1.8/out 1.4:2
    turn 0:0 1.4:60/line
    light 0:0 0.15:220 1:220 1.4:0
  sprite critical.png
    size 0:0.2 0.2:1.15/back 0.3:1 1.1:1 1.4:1.2
    light 0:255 1.1:255 1.4:0
effect corps/collected.effect 1.2
  sprite glow.png size=3 color=#ffd257 add
    size 0:0.4 0.3:4/out 1.2:4.4
    light 0:220 0.6:160 1.2:0
  particles ql_resource/effect/coins.plist at=0,40
