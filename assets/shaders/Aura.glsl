// Light around a thing: a ball whose far side shines, so that the thing itself stands before it.
//@ queue 3000
//@ blend alpha
//@ cull front
//@ color _BaseColor FFD24A 0.8
//@ float _Power 2.2                 how fast it fades towards the edge

vec3 Place(vec3 position) { return position; }

#ifdef FRAGMENT
vec4 Shade()
{
    vec3 eye = normalize(CameraPosition.xyz - WorldPosition);
    float deep = pow(abs(dot(normalize(WorldNormal), eye)), _Power);
    return vec4(ThroughAir(BaseColor.rgb, 0.5), deep * BaseColor.a);
}
#endif
