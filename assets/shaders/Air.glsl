// What floats around the camera: flakes, ash, dust, petals, the lines of a gust. Each flake is a quad that knows its place in
// a room (0 to 1) and four chances. The room goes along with the camera, the flakes don't: who leaves it on one side comes in
// on the other.
//@ queue 3000
//@ blend alpha
//@ cull off
//@ color _BaseColor FFFFFF 1
//@ color _OtherColor FFFFFF 1      each flake has a colour between the two
//@ vector _Way 0 -1 0 0.5          metres a second; w: how much one differs from the next
//@ vector _Room 42 19 10 5         metres; w: how far before the camera it begins
//@ vector _Size 0.06 0.12 1 0      metres, the smallest and largest; z: how much longer than wide, along its way; w: flutter
//@ float _Sway 0.3                 metres to each side
//@ float _Gust 0                   0 steady .. 1 comes and goes

#ifdef VERTEX
vec3 Place(vec3 position)
{
    float time = Time.x;
    float breath = time + 1.5 * _Gust * sin(0.6 * time); // further at once, then hardly
    vec3 way = _Way.xyz * (1.0 + _Way.w * (inUv1.x - 0.5));
    vec3 middle = CameraPosition.xyz + vec3(0.0, 0.0, _Room.w + 0.5 * _Room.z);
    vec3 part = fract(inPosition + (way * breath - middle) / _Room.xyz);
    float swing = time * (0.7 + inUv1.y) + 6.2832 * inUv1.z;
    vec3 at = middle + (part - 0.5) * _Room.xyz + _Sway * vec3(sin(swing), 0.4 * cos(1.7 * swing), 0.0);

    vec3 rim = min(part, 1.0 - part) * _Room.xyz;
    VertexColor.a = smoothstep(0.0, 1.5, min(rim.x, min(rim.y, rim.z)));
    VertexColor.a *= mix(1.0, smoothstep(-0.1, 0.8, sin(0.6 * time + 0.05 * at.x + 2.0 * inUv1.z)), _Gust);

    vec2 heading = vec2(dot(way, CameraRight.xyz), dot(way, CameraUp.xyz));
    heading = _Size.z > 1.0 ? normalize(heading + vec2(1e-4, 0.0)) : vec2(cos(swing), sin(swing));
    vec2 corner = (inUv.xy - 0.5) * mix(_Size.x, _Size.y, inUv1.w);
    corner.x *= _Size.z;
    corner.y *= mix(1.0, abs(sin(2.3 * swing)), _Size.w);
    return at + CameraRight.xyz * (corner.x * heading.x - corner.y * heading.y) +
           CameraUp.xyz * (corner.x * heading.y + corner.y * heading.x);
}
#endif

#ifdef FRAGMENT
vec4 Shade()
{
    vec2 from = Uv.xy * 2.0 - 1.0;
    float cover = 1.0 - smoothstep(0.72, 1.0, dot(from, from));
    vec3 color = mix(BaseColor.rgb, _OtherColor.rgb, Uv1.x);
    return vec4(ThroughAir(color * WorldLight(), 0.4), cover * VertexColor.a * BaseColor.a);
}
#endif
